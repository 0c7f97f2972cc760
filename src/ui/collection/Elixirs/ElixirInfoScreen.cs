using Hollin;
using Hollin.Screens;
using Orrery.App;
using Orrery.Meta;
using R3;

namespace Orrery.UI;

/// <summary>Explains an elixir, and puts it into the deck or removes it.</summary>
public sealed class ElixirInfoScreen : PopupWindow
{
    readonly ElixirFlask elixirIcon;
    readonly Label elixirDescription,
        elixirBuffs,
        ingredients;
    readonly Button useButton,
        removeButton;

    public ElixirInfoScreen()
        : base(900) =>
        content.Children = [
            elixirIcon = new ElixirFlask(300) { Margin = new Edges(0, 20, 0, 0) },
            elixirDescription = new Label
            {
                Width = Length.Fill,
                Align = Place.Top,
                IsBalanced = true,
            },
            elixirBuffs = new Label(style: Theme.Heading with { Color = Theme.Mint })
            {
                Width = Length.Fill,
                Align = Place.Top,
                IsBalanced = true,
            },
            ingredients = new Label(style: Theme.Note) { Tip = Texts.RewardIngredientsText },
            useButton = new Button(Texts.ElixirsTake)
            {
                Style = ButtonStyle.Main,
                MinWidth = 360,
                Modules = [new DisableButtonModule { disableHint = Texts.ElixirsFull }],
                Pressed = () => Edit(Metagame.inventory.AddElixirToDeck),
            },
            removeButton = new Button(Texts.ElixirsLeave) { MinWidth = 360, Pressed = () => Edit(Metagame.inventory.RemoveElixirFromDeck) },
        ];

    public int elixirId { get; set; }

    // The player may get or use up some elixirs meanwhile.
    protected override void OnShowBegin() => OwnWhileShown(Metagame.inventory.elixirs.Subscribe(_ => Redraw()));

    void Redraw()
    {
        var inventory = Metagame.inventory;
        bool isInDeck = inventory.HasElixirInDeck(elixirId),
            isAllowed = ServerConfigs.IsElixirsBattleEnabled(),
            isOwned = inventory.GetElixirsAmount(elixirId) > 0;
        useButton.IsShown = !isInDeck && isOwned;
        removeButton.IsShown = isInDeck;
        var module = useButton.Module<DisableButtonModule>()!;
        module.SetOverrideDisableHint(isAllowed ? null : Texts.ElixirsOff);
        module.SetDisableState(!isAllowed || !inventory.HasFreeElixirSlot());
        if (!ElixirsConfig.instance.TryGetElixirConfig(elixirId, out var config))
            return;
        background.SetTitle(config.name, "");
        (elixirDescription.Text, elixirBuffs.Text) = (config.description, config.buffs);
        elixirIcon.Show(elixirId, isGray: false);
        bool isMade = RewardsConfig.instance.GetIngredientRewardDescription(elixirId, out var kind);
        ingredients.IsShown = isMade && inventory.ingredientsForElixir > 0;
        if (ingredients.IsShown)
            ingredients.Text = Texts.ElixirsIngredients.With(kind.name, inventory.GetIngredientsAmount(elixirId), inventory.ingredientsForElixir);
    }

    void Edit(Func<int, Task> edit)
    {
        edit(elixirId).Forget();
        Hide();
    }
}

/// <summary>How elixirs work.</summary>
public sealed class ElixirsDeckInfoScreen()
    : InfoScreen(Texts.InfoElixirs, ("FlaskRoundBottom", Texts.InfoElixirs1), ("SwordCross", Texts.InfoElixirs2), ("FlaskEmptyOutline", Texts.InfoElixirs3));
