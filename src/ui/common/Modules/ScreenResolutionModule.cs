using Hollin.Screens;

namespace Orrery.UI;

/// <param name="ratio">Width over height.</param>
public readonly record struct ScreenResolutionVariant(float ratio, IUIAction? action);

/// <summary>Changes the layout for other window shapes. The last variant is the default.</summary>
/// <param name="variants">By ratio, the smallest first.</param>
public sealed class ScreenResolutionModule(params ScreenResolutionVariant[] variants) : PartModule
{
    protected override void OnShowBegin()
    {
        var window = ScreenStack.current.CanvasSize;
        float aspect = window.x / window.y;
        variants.LastOrDefault().action?.Invoke();
        foreach (var (ratio, action) in variants)
        {
            if (ratio < aspect)
                continue;
            action?.Invoke();
            break;
        }
    }
}
