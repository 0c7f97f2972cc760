using System.Text.Json;
using Cindermoor.Interop.EntryPoint.V1;
using Cindermoor.Interop.Identity;

namespace Cindermoor.Interop.Tests;

public sealed class RecordTests
{
    [Fact]
    public void AnIncompleteEntryPointAnswerIsRead()
    {
        var answer = Read(
            """
            {
              "maintenance": { "duration": "01:30:00", "startTime": "2024-05-01T10:00:00+00:00" },
              "defaultServer": {}, "services": [{ "name": "TokenService", "urls": ["https://t/"] }], "later": 1
            }
            """
        );
        Assert.Equal(TimeSpan.FromMinutes(90), answer.Maintenance!.Duration);
        Assert.Equal(new DateTimeOffset(2024, 5, 1, 10, 0, 0, TimeSpan.Zero), answer.Maintenance.StartTime);
        Assert.Throws<InvalidOperationException>(() => answer.DefaultServer!.GetUrl(SchemePreferences.PreferHttps));
        Assert.Null(answer.AuthenticationServer);
        Assert.Equal(
            "EntryPointResponseV1[update=False,updateUrl=,defaultServer=EntrypointResponseServiceV1[urls=],"
                + "authenticationServer=,services=NamedEntrypointResponseServiceV1[name=TokenService,urls=https://t/]]",
            answer.ToString()
        );
        Assert.EndsWith("services=[]]", new EntryPointResponseV1().ToString());
    }

    [Fact]
    public void BodiesUseNumbersAndWriteNulls()
    {
        Assert.Equal(
            """
            {"updateRequired":true,"updateUrl":"https://u/","maintenance":null,"defaultServer":null,"authenticationServer":null,"services":null}
            """,
            JsonSerializer.Serialize(EntryPointResponseV1.WithUnsupported("https://u/"), RecordsJson.Default.EntryPointResponseV1)
        );

        var login = new LoginServiceRequestV2(
            new DeviceInfoV2("d", null, Platform.Linux, null),
            new AuthAccountCredentialsV2(AuthServiceAccountType.Apple, "t")
        );
        Assert.Equal(
            """
            {"deviceInfo":{"deviceId":"d","deviceModel":null,"platform":6,"playerInstallSource":null},"authAccountCredentials":{"serviceType":2,"serviceToken":"t"}}
            """,
            JsonSerializer.Serialize(login, RecordsJson.Default.LoginServiceRequestV2)
        );
    }

    static EntryPointResponseV1 Read(string json) => JsonSerializer.Deserialize(json, RecordsJson.Default.EntryPointResponseV1)!;
}
