using Cindermoor.Interop;
using Hollin.Screens;
using Orrery.Meta;

namespace Orrery.UI;

/// <summary>Says before a purchase that it uses up the coupon: similar offers cost their full price afterwards.</summary>
public sealed class CouponNoteComponent : Label
{
    public CouponNoteComponent()
        : base(style: Theme.Note with { Color = Theme.Amber }) => (Width, IsHiddenByDefault) = (Length.Fill, true);

    /// <param name="coupon">Null when none applies.</param>
    public void SetInfo(ShopCouponConfigProto? coupon)
    {
        IsShown = coupon != null && Shop.IsUsedUpByPurchase(coupon);
        if (IsShown)
            Text = Texts.ShopCouponOnce.With(coupon!.Discount);
    }
}
