using Hollin;
using Hollin.Screens;
using Orrery.App;
using GameSettings = Orrery.App.Settings;

namespace Orrery.UI;

public enum SettingsTab : byte
{
    Account,
    Audio,
    Graphics,
    Social,
    DeletingAccount,
}

/// <summary>All settings, a tab per block. Changes are applied and stored at once.</summary>
public sealed partial class SettingsScreen : Screen
{
    GameSettings tempSettings;
    int selectedTabIndex;

    /// <summary>Opens with this tab, or the first if it's hidden.</summary>
    public static SettingsScreen Show(SettingsTab tab) => ScreenStack.current.Show<SettingsScreen>(screen => screen.wantedTab = tab);

    SettingsTab wantedTab;

    protected override bool OnBack()
    {
        Hide();
        return true;
    }

    protected override void OnShowBegin()
    {
        tempSettings = App.App.settings.Clone();
        var blocks = tempSettings.visibleBlocks;
        selectedTabIndex = IndexOf(wantedTab, blocks);
        tabsComponent.SetInfo([.. blocks.Select(static block => new TabItem(new TextRef(HeaderOf(block)), IconOf(block)))], selectedTabIndex, OnSelectTab);
        (supportButton.IsShown, fairPlayButton.IsShown) = (SupportButtonComponent.isOffered, FairPlayButtonComponent.isOffered);
        ShowBlock();
    }

    /// <summary>Finds the tab's block, whatever the order; the first if it's hidden.</summary>
    static int IndexOf(SettingsTab tab, ISettingsApply[] blocks) =>
        math.max(
            0,
            Array.FindIndex(
                blocks,
                block =>
                    tab switch
                    {
                        SettingsTab.Audio => block is GameSettings.Audio,
                        SettingsTab.Graphics => block is GameSettings.Graphics,
                        SettingsTab.Social => block is GameSettings.Social,
                        SettingsTab.DeletingAccount => block is GameSettings.AccountDeleting,
                        _ => block is GameSettings.Account,
                    }
            )
        );

    void OnSelectTab(int index)
    {
        selectedTabIndex = index;
        ShowBlock();
    }

    void ShowBlock()
    {
        settingsComponent.SetInfo(tempSettings, selectedTabIndex, OnChanged);
        ShowPicture(tempSettings.visibleBlocks[selectedTabIndex]);
    }

    void OnChanged(GameSettings settings)
    {
        tempSettings = settings;
        if (App.App.settings == settings)
            return;
        settings.Apply();
        App.App.settings = settings.Clone();
        ShowPicture(settings.visibleBlocks[selectedTabIndex]);
    }

    static string HeaderOf(ISettingsApply block) => ((ISettingsBlock)block).localizationHeaderKey;
}
