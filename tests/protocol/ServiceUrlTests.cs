namespace Cindermoor.Interop.Tests;

public sealed class ServiceUrlTests
{
    const string Both = "http://a/ HTTPS://b/ https://c/";

    [Theory]
    [InlineData(Both, SchemePreferences.PreferHttps, "https://b/ https://c/")]
    [InlineData(Both, SchemePreferences.OnlyHttps, "https://b/ https://c/")]
    [InlineData(Both, SchemePreferences.PreferHttp, "http://a/")]
    [InlineData("http://a/ ftp://d/", SchemePreferences.PreferHttps, "http://a/")]
    [InlineData("https://b/", SchemePreferences.PreferHttp, "https://b/")]
    [InlineData("http://a/", SchemePreferences.OnlyHttps, "Https scheme is not available")]
    [InlineData("https://b/", SchemePreferences.OnlyHttp, "Http scheme is not available")]
    [InlineData("", SchemePreferences.PreferHttps, "Both schemes are not available")]
    [InlineData("a/b", (SchemePreferences)4, "Wrong scheme preferences 4")]
    public void TheSchemeDecides(string urls, SchemePreferences preference, string expected)
    {
        var service = new ServiceUrl { Urls = { urls.Split(' ', StringSplitOptions.RemoveEmptyEntries) } };
        Assert.Equal(expected, Answer(() => string.Join(' ', service.GetUrls(preference))));
    }

    [Fact]
    public void EveryFittingAddressIsUsed()
    {
        var service = new ServiceUrl { Urls = { Both.Split(' ') } };
        var drawn = Enumerable.Range(0, 200).Select(_ => service.GetUrl(SchemePreferences.PreferHttps).Host).ToHashSet();
        Assert.Equal(["b", "c"], drawn.Order());
    }

    [Theory]
    [InlineData("https://example.com/", true)]
    [InlineData("http://example.com/", false)]
    [InlineData("http://127.0.0.1:80/", true)]
    [InlineData("http://[::1]/", true)]
    [InlineData("http://localhost/", true)]
    [InlineData("ws://127.0.0.1/", false)]
    public void CredentialsStayOnTheMachineOrTravelEncrypted(string url, bool allowed) => Assert.Equal(allowed, UriUtilities.MayCarryCredentials(new Uri(url)));

    static string Answer(Func<string> call)
    {
        try
        {
            return call();
        }
        catch (Exception failure) when (failure is InvalidOperationException or ArgumentException)
        {
            return failure.Message;
        }
    }
}
