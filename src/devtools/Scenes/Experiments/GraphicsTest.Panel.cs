using Hollin.Screens;

namespace Orrery.Console;

partial class GraphicsTest
{
    readonly Label unitsText = new("UNITS: 0", Theme.Strong),
        rateText = new("FPS:", Theme.Strong);
    ExperimentPanel panel = null!;

    void AddPanel() =>
        panel = ExperimentPanel.Show(
            "Graphics test",
            unitsText,
            rateText,
            ExperimentPanel.Line(
                ExperimentPanel.Button("-50", () => AddOrRemoveUnits(-50)),
                ExperimentPanel.Button("+50", () => AddOrRemoveUnits(50)),
                ExperimentPanel.Button("All", () => AddOrRemoveUnits(maxUnits))
            ),
            ExperimentPanel.Button("Grid", ShowOrHideGrid),
            new Label("Material", Theme.Note),
            ExperimentPanel.Line(
                ExperimentPanel.Button("Unlit", () => SetMaterial(UnitMaterial.Unlit)),
                ExperimentPanel.Button("Diffuse", () => SetMaterial(UnitMaterial.MobileDiffuse))
            ),
            ExperimentPanel.Button("Standard", () => SetMaterial(UnitMaterial.Standard)),
            new Label("Outline", Theme.Note),
            ExperimentPanel.Line(ExperimentPanel.Button("None", DisableOutlines), ExperimentPanel.Button("Vertex", SetVertexOutline)),
            ExperimentPanel.Button("Post-process", SetPostProcessOutline)
        );
}
