using Cindermoor.Interop;
using Hollin.Screens;

namespace Orrery.UI.PreBattle;

/// <summary>A few seconds to choose an elixir. Who has none, or only watches, waits for the others.</summary>
sealed class ElixirPrebattleSelectorComponent : Part, IEachFrame
{
    readonly ProgressBar progress;
    readonly ListPart<ElixirPrebattleSelectionItemComponent> availableElixirsList;
    readonly Label title,
        textNoElixirs,
        textPlayersSelectingElixirs;
    IReadOnlyList<Elixir> elixirs = [];
    int selectedElixirIndex = -1;
    float timeout,
        timeLeft;
    Action<Elixir?>? onTimeoutFinished;

    public ElixirPrebattleSelectorComponent()
    {
        Arrangement = Arrangement.Column;
        Align = Place.Top;
        Gap = 26;
        Transition = Theme.PanelTransition;
        Children =
        [
            title = new Label(Texts.PreBattleChooseElixir, Theme.ScreenTitle),
            textNoElixirs = new Label(Texts.PreBattleNoElixir, Theme.ScreenTitle) { IsHiddenByDefault = true },
            textPlayersSelectingElixirs = new Label(Texts.PreBattleOthersChoose, Theme.ScreenTitle) { IsHiddenByDefault = true },
            progress = new ProgressBar
            {
                Width = 1180,
                Height = 18,
                Value = 1,
                Color = Theme.Amber,
            },
            availableElixirsList = new ListPart<ElixirPrebattleSelectionItemComponent>(static () => new ElixirPrebattleSelectionItemComponent(isLarge: true))
            {
                Arrangement = Arrangement.Row,
                Gap = 30,
            },
        ];
    }

    /// <param name="onTimeoutFinished">Gets the choice, or null for none.</param>
    public void SetData(float timeout, IReadOnlyList<Elixir> elixirs, Action<Elixir?> onTimeoutFinished, bool canSelectElixir)
    {
        this.timeout = timeout;
        timeLeft = timeout;
        this.elixirs = elixirs;
        this.onTimeoutFinished = onTimeoutFinished;
        selectedElixirIndex = -1;
        progress.Value = 1;
        title.IsShown = availableElixirsList.IsShown = canSelectElixir && elixirs.Count > 0;
        textNoElixirs.IsShown = canSelectElixir && elixirs.Count == 0;
        textPlayersSelectingElixirs.IsShown = !canSelectElixir;
        DrawElixirs();
    }

    public void OnFrame(float seconds)
    {
        if (onTimeoutFinished == null)
            return;
        timeLeft -= seconds;
        progress.Value = BattleView.Share(timeLeft, timeout);
        if (timeLeft > 0)
            return;
        var finished = onTimeoutFinished;
        onTimeoutFinished = null;
        finished(selectedElixirIndex < 0 ? null : elixirs[selectedElixirIndex]);
    }

    protected override void OnHideBegin() => onTimeoutFinished = null;

    void DrawElixirs() =>
        availableElixirsList.SetItems(elixirs.Count, (item, i) => item.SetData(elixirs[i].Id, elixirs[i].Amount, i, i == selectedElixirIndex, OnSelectElixir));

    void OnSelectElixir(int index)
    {
        if (onTimeoutFinished == null)
            return;
        selectedElixirIndex = index;
        DrawElixirs();
    }
}
