namespace Orrery.Meta;

/// <summary>Reports the link that led to the installation. Only app stores know it; elsewhere there is no implementation.</summary>
public interface IInstallReferrer
{
    /// <summary>The link's query string and the installed version; null without a link. May complete on any thread.</summary>
    Task<(string referrer, string installVersion)?> Request();
}
