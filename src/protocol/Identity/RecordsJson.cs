using System.Text.Json.Serialization;
using Cindermoor.Interop.EntryPoint.V1;

namespace Cindermoor.Interop.Identity;

/// <summary>Reads and writes the bodies of the entry point and the authentication server, without reflection.</summary>
[JsonSourceGenerationOptions(PropertyNamingPolicy = JsonKnownNamingPolicy.CamelCase)]
[JsonSerializable(typeof(LoginGuestRequestV2))]
[JsonSerializable(typeof(LoginServiceRequestV2))]
[JsonSerializable(typeof(LoginResponseV2))]
[JsonSerializable(typeof(StartSessionRequestV2))]
[JsonSerializable(typeof(StartSessionResponseV2))]
[JsonSerializable(typeof(LinkAccountRequestV2))]
[JsonSerializable(typeof(LinkAccountResponseV2))]
[JsonSerializable(typeof(TokenLoginRequestV1))]
[JsonSerializable(typeof(TokenLoginResponseV1))]
[JsonSerializable(typeof(EntryPointRequestV1))]
[JsonSerializable(typeof(EntryPointResponseV1))]
public sealed partial class RecordsJson : JsonSerializerContext;
