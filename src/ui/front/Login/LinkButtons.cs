using Hollin;
using Hollin.Screens;
using Orrery.Configs;

namespace Orrery.UI;

/// <summary>Opens the page on which players get help.</summary>
public sealed class SupportButtonComponent : Button
{
    public SupportButtonComponent()
        : base(new TextRef("Settings.Support"), "Lifebuoy") { }

    protected override void OnInit()
    {
        base.OnInit();
        Pressed = static () => Engine.current.OpenAddress(Net.Settings.config.supportUrl);
    }
}

/// <summary>Opens the rules of fair play.</summary>
public sealed class FairPlayButtonComponent : Button
{
    public FairPlayButtonComponent()
        : base(new TextRef("Settings.FairPlay"), "ScaleBalance") { }

    protected override void OnInit()
    {
        base.OnInit();
        Pressed = static () => Engine.current.OpenAddress(ServerConfigs.GetFairplayLink() ?? "");
    }
}
