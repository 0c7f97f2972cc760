namespace Backend.Accounts;

/// <summary>How a player proves to be the same as last time. Stored; the outside accounts keep their protocol numbers.</summary>
internal enum LoginKind
{
    Device = 0,
    Corvane = 1,
    Apple = 2,

    /// <summary>What a device that has told its own id will say from now on, see <see cref="AccountStore.ExpectGuestsOf"/>.</summary>
    DeviceHere = 100,
}
