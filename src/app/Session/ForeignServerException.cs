using Orrery.App;

namespace Orrery;

/// <summary>Behind the address is another server than the one whose fingerprint was given with it.</summary>
public sealed class ForeignServerException(string host) : TroubleException($"{host} has another certificate than its address promises.");
