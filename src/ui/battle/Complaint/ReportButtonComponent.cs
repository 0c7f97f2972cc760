using Hollin.Screens;

namespace Orrery.UI;

/// <summary>Leads from the result to the report about the opponent. One report is enough.</summary>
sealed class ReportButtonComponent : Button
{
    readonly DisableButtonModule module = new() { showDisabledHint = false };

    public ReportButtonComponent()
        : base(icon: "Flag")
    {
        Modules = [module];
        Pressed = () => ScreenStack.current.Show<ComplainScreen>(screen => screen.OnParametersPass(DeactivateWhenReported));
    }

    public void DeactivateWhenReported() => SetReported(true);

    protected override void OnShowBegin()
    {
        base.OnShowBegin();
        SetReported(false);
    }

    void SetReported(bool isReported)
    {
        module.SetDisableState(isReported);
        Text = isReported ? Texts.ResultReported : Texts.ResultReport;
    }
}
