using System.Text.Json.Serialization;

namespace Cindermoor.Interop.EntryPoint.V1;

/// <summary>The addresses of one service, under its short name, such as "TokenService".</summary>
public sealed class NamedEntrypointResponseServiceV1 : EntrypointResponseServiceV1
{
    [JsonPropertyName("name")]
    public string? Name { get; set; }

    public NamedEntrypointResponseServiceV1() { }

    public NamedEntrypointResponseServiceV1(string? name, string[] urls)
        : base(urls)
    {
        Name = name;
    }

    public override string ToString() => $"{nameof(NamedEntrypointResponseServiceV1)}[name={Name},urls={string.Join(',', Urls)}]";
}
