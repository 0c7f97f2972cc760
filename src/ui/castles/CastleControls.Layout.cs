using Hollin;
using Hollin.Screens;
using Orrery.Meta;

namespace Orrery.UI;

partial class CastleControls
{
    readonly Dictionary<CastleBuildingType, BuildingButton> buildingButtons;
    readonly Label claimCampFiresText,
        incomeText;
    readonly BonusTooltip campFireBonusTooltip;
    readonly ProgressBar campFiresProgress;

    public CastleControls()
    {
        (Width, Height) = (Length.Fill, Length.Fill);
        // Below the buildings: distance from the centre, in picture heights.
        buildingButtons = new()
        {
            [CastleBuildingType.TrainingCamp] = new BuildingButton("Sword", Texts.CastleTrainingCamp, new float2(-0.467f, -0.104f)),
            [CastleBuildingType.EliteTrainingCamp] = new BuildingButton("SwordCross", Texts.CastleEliteCamp, new float2(0.413f, -0.18f)),
            [CastleBuildingType.Recruitment] = new BuildingButton("Bullhorn", Texts.CastleRecruits, new float2(-0.379f, 0.178f)),
            [CastleBuildingType.Tavern] = new BuildingButton("GlassMugVariant", Texts.CastleTavern, new float2(0.444f, 0.16f)),
        };
        Children =
        [
            .. buildingButtons.Values,
            new Row
            {
                Anchor = Place.BottomRight,
                Margin = Theme.Margin,
                Gap = 26,
                Background = Theme.Panel,
                Padding = new Edges(28, 18),
                Children =
                [
                    new Icon("Campfire", 58, Theme.Amber),
                    new Column
                    {
                        Gap = 8,
                        Width = 470,
                        Children =
                        [
                            new Row
                            {
                                Width = Length.Fill,
                                Children = [new Label(Texts.CastleCampFires, Theme.Heading), new Space(), claimCampFiresText = new Label(style: Theme.Value)],
                            },
                            campFiresProgress = new ProgressBar { Width = Length.Fill, Color = Theme.Amber },
                            new Row
                            {
                                Width = Length.Fill,
                                Gap = 12,
                                Height = 40,
                                Children =
                                [
                                    incomeText = new Label(style: Theme.Note)
                                    {
                                        Width = Length.Fill,
                                        MaxLines = 1,
                                        SmallestScale = 0.7f,
                                    },
                                    campFireBonusTooltip = new BonusTooltip(),
                                ],
                            },
                        ],
                    },
                    claimCampFiresButton = new Button(Texts.CastleClaim)
                    {
                        Style = ButtonStyle.Main,
                        Height = 96,
                        Width = 230,
                    },
                ],
            },
        ];
    }

    public Button trainingCampButton => buildingButtons[CastleBuildingType.TrainingCamp];
    public Button eliteTrainingCampButton => buildingButtons[CastleBuildingType.EliteTrainingCamp];
    public Button tavernButton => buildingButtons[CastleBuildingType.Tavern];
    public Button recruitmentButton => buildingButtons[CastleBuildingType.Recruitment];
    public Button claimCampFiresButton { get; }

    protected override void ArrangeContent(Rect room)
    {
        foreach (var door in buildingButtons.Values)
            door.Offset = door.place * room.height;
        base.ArrangeContent(room);
    }

    sealed class BuildingButton : Button
    {
        public readonly float2 place;
        readonly Icon indicator;
        readonly Label note;
        readonly DisableButtonModule disable;

        public BuildingButton(string icon, TextRef name, float2 place)
        {
            this.place = place;
            Anchor = Place.Center;
            Pivot = Place.Top;
            Style = null;
            Background = Theme.Tile;
            Radius = Theme.TileRadius;
            Padding = new Edges(22, 14);
            // Includes the building.
            HitMargin = new Edges(0, 220, 0, 0);
            Children =
            [
                new Row
                {
                    Gap = 16,
                    Children =
                    [
                        indicator = new Icon(icon, 44),
                        new Column { Children = [new Label(name, Theme.Heading with { Size = 28 }), note = new Label(style: Theme.Note)] },
                    ],
                },
            ];
            disable = AddModule(new DisableButtonModule());
        }

        public void SetAvailable(TextRef text, bool isActive)
        {
            indicator.Color = isActive ? Theme.Tide : Theme.Dim;
            (note.Text, Opacity) = (text, 1);
            disable.SetDisableState(false);
        }

        public void SetMissing(TextRef text)
        {
            indicator.Color = Theme.Dim;
            (note.Text, Opacity) = (text, 0.75f);
            disable.SetOverrideDisableHint(text);
            disable.SetDisableState(true);
        }
    }
}
