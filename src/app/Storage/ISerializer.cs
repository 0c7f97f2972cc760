namespace Orrery.App;

/// <summary>Turns values into bytes and back.</summary>
public interface ISerializer
{
    byte[] SerializeObject(object? obj);

    /// <summary>Throws what its format throws when the bytes make no sense.</summary>
    T? DeserializeObject<T>(byte[] data);
}
