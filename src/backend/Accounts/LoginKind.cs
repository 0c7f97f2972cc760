namespace Backend.Accounts;

/// <summary>How a player proves to be the same as last time. Stored; the outside accounts keep their protocol numbers.</summary>
internal enum LoginKind
{
    Device = 0,
    Corvane = 1,
    Apple = 2,
}
