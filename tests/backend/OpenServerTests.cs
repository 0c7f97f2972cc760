using System.Net;
using System.Net.Http.Json;
using System.Net.Security;
using Cindermoor.Interop;
using Cindermoor.Interop.Identity;
using Cindermoor.Interop.Transport;
using Grpc.Core;
using Hollin;

namespace Backend.Tests;

public sealed class OpenServerTests
{
    [Fact]
    public async Task OthersJoinByTheFingerprintOfItsCertificateAndMeetNobodyElse()
    {
        string data = Directory.CreateTempSubdirectory("backend-").FullName;
        var options = new LocalBackendOptions
        {
            ContentFolder = TestBackend.Content,
            DataFolder = data,
            Host = IPAddress.Any,
        };
        Uri address;
        await using (var first = await LocalBackend.StartAsync(options))
            address = first.Address;
        await using (var backend = await LocalBackend.StartAsync(options))
        {
            Assert.Equal(address.Fragment, backend.Address.Fragment);
            address = backend.Address;
            var pins = new PinnedCertificates();
            await Assert.ThrowsAsync<HttpRequestException>(() => AskAsync(address, pins));
            pins.Add(address.Host, address.Fragment[1..]);
            Assert.Equal([$"https://{address.Authority}/"], (await AskAsync(address, pins)).DefaultServer!.Urls);
            foreach (var transport in Enum.GetValues<CallTransport>())
            {
                using var channel = BackendChannel.Create(address, new BackendChannelOptions { Transport = transport, AcceptCertificate = pins.Accept });
                var answer = await Assert.ThrowsAsync<RpcException>(async () =>
                    await new ProfileService.ProfileServiceClient(channel).GetCurrentProfileAsync(new())
                );
                Assert.Equal(StatusCode.Unauthenticated, answer.StatusCode);
            }
            Assert.False(pins.IsStranger(address.Host));
            pins.Add(address.Host, new string('0', 64));
            await Assert.ThrowsAsync<HttpRequestException>(() => AskAsync(address, pins));
            Assert.True(pins.IsStranger(address.Host));
        }
        Directory.Delete(data, recursive: true);
    }

    static async Task<Cindermoor.Interop.EntryPoint.V1.EntryPointResponseV1> AskAsync(Uri address, PinnedCertificates pins)
    {
        using var http = new HttpClient(
            new SocketsHttpHandler
            {
                UseProxy = false,
                SslOptions = new SslClientAuthenticationOptions { RemoteCertificateValidationCallback = pins.Accept },
            }
        );
        return (await http.GetFromJsonAsync(address, RecordsJson.Default.EntryPointResponseV1))!;
    }
}
