using System.Collections.Concurrent;
using Google.Protobuf;

namespace Orrery.App;

/// <summary>Finds the parser of a message. Any thread.</summary>
public static class ProtobufUtils
{
    static readonly ConcurrentDictionary<Type, MessageParser?> messageParsersCache = [];

    /// <returns>Null when the type is no message of the protocol.</returns>
    public static MessageParser? GetMessageParser(Type messageType) =>
        messageParsersCache.GetOrAdd(
            messageType,
            static type =>
                type.Assembly == typeof(ConfigDbProto).Assembly && typeof(IMessage).IsAssignableFrom(type)
                    ? type.GetProperty("Parser")?.GetValue(null) as MessageParser
                    : null
        );

    /// <inheritdoc cref="GetMessageParser"/>
    public static MessageParser? GetMessageParser<T>() => GetMessageParser(typeof(T));
}
