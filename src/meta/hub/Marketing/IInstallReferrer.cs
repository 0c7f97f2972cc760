namespace Orrery.Meta;

/// <summary>Knows which link has led to the installation. Stores that hand out programs can tell; where none is, nobody sets it.</summary>
public interface IInstallReferrer
{
    /// <summary>The link's parameters as in an address, and the installed version; none without a link. Any thread may end it.</summary>
    Task<(string referrer, string installVersion)?> Request();
}
