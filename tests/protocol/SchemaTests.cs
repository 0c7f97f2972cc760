using Google.Protobuf;
using Google.Protobuf.Reflection;

namespace Cindermoor.Interop.Tests;

// The protocol's library isn't thread-safe while it describes a message for the first time.
[Collection("Descriptions")]
public sealed class SchemaTests
{
    [Fact]
    public void TheWholeProtocolIsThere()
    {
        var files = typeof(Card)
            .Assembly.GetTypes()
            .Where(type => type.Name.EndsWith("Reflection", StringComparison.Ordinal) && type.IsAbstract)
            .Select(type => type.GetProperty("Descriptor")?.GetValue(null))
            .OfType<FileDescriptor>()
            .ToList();
        var messages = files.SelectMany(file => file.MessageTypes).SelectMany(WithNested).ToList();
        var calls = files.SelectMany(file => file.Services).SelectMany(service => service.Methods).ToList();

        Assert.All(files, file => Assert.Equal("com.orrery.interop", file.Package));
        Assert.Equal(188, files.Count);
        Assert.Equal(344, messages.Count);
        Assert.Equal(46, files.Sum(file => file.EnumTypes.Count) + messages.Sum(message => message.EnumTypes.Count));
        Assert.Equal(16, files.Sum(file => file.Services.Count));
        Assert.Equal((82, 4, 2), (calls.Count, calls.Count(c => c.IsServerStreaming), calls.Count(c => c.IsClientStreaming)));
    }

    public static TheoryData<IMessage, string> GoldenBytes =>
        new()
        {
            {
                new SystemEvent { CardSkinRemoved = new() { Id = "abc" } },
                "8A01050A03616263"
            },
            {
                new SystemEvent { ReloadRequest = new() },
                "1200"
            },
            {
                new UserAvatar { BasicAvatarIndex = 0 },
                "0800"
            },
            {
                new RewardProto { CurrencyReward = new() },
                "0A00"
            },
            {
                new Token { Amount = TokenValue.Zero.Serialize() },
                "12030A0100"
            },
            {
                new QuestPoint
                {
                    PointId = 3,
                    League = 2,
                    Taken = true,
                },
                "080310021801"
            },
            {
                new ClaimQuestRewardRequest
                {
                    Type = QuestType.BattlePass,
                    Season = 4,
                    PointsToTake = { 7, 8 },
                    Tour = 2,
                },
                "080110041A0207082002"
            },
            {
                new RerollTasksRequest
                {
                    Type = QuestType.BountyBoard,
                    Season = 12,
                    TaskIds = { "abc" },
                    RateId = 300,
                },
                "0803100C1A0361626328AC02"
            },
            {
                new ConfigDbHeaderProto { Version = "1", Prefix = "p" },
                "1A0131220170"
            },
            {
                new UnitEssencePrice { AvailabilityQuantity = "" },
                "1A00"
            },
            { new DecimalValue(0, 1), "1501000000" },
        };

    [Theory]
    [MemberData(nameof(GoldenBytes))]
    public void MessagesKeepTheirBytes(IMessage message, string bytes)
    {
        Assert.Equal(bytes, Convert.ToHexString(message.ToByteArray()));
        Assert.Equal(message, message.Descriptor.Parser.ParseFrom(Convert.FromHexString(bytes)));
    }

    [Fact]
    public void UnknownFieldsOfANewerServerAreKept()
    {
        // Field 99 is unknown, and so is rarity 42.
        byte[] bytes = [.. new Card { Id = "c", Rarity = (Rarity)42 }.ToByteArray(), 0x98, 0x06, 0x05];
        Assert.Equal(bytes, Card.Parser.ParseFrom(bytes).Clone().ToByteArray());
    }

    static IEnumerable<MessageDescriptor> WithNested(MessageDescriptor message) =>
        message.NestedTypes.Where(nested => !nested.IsMapEntry).SelectMany(WithNested).Prepend(message);
}
