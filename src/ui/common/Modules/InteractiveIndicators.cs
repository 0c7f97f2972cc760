using Hollin;
using Hollin.Screens;

namespace Orrery.UI;

/// <summary>A dot for each page of a scrolled list; pressing one opens its page.</summary>
public sealed class InteractiveIndicators(ListPart<Button> indicatorsList, ScrollView contentScrollRect) : PartModule
{
    int count;

    public int currentIndex { get; private set; }

    /// <param name="pages">How many pages the content has.</param>
    public void Initialize(int pages)
    {
        count = pages;
        indicatorsList.SetItems(pages, (button, i) => button.Pressed = () => OpenBillboard(i));
        contentScrollRect.Scrolled -= OnScrolled;
        contentScrollRect.Scrolled += OnScrolled;
        UpdateIndicators();
    }

    public void OpenBillboard(int index)
    {
        currentIndex = index;
        SetScrollPositionInstantly(index);
        UpdateIndicators();
    }

    public void SetScrollPositionInstantly(int index) => contentScrollRect.NormalizedPosition = new float2(CalculateNormalizedPosition(index, count), 0);

    /// <summary>0 for a single page.</summary>
    public static float CalculateNormalizedPosition(int index, int totalCount) => totalCount < 2 ? 0 : math.clamp(index / (float)(totalCount - 1), 0, 1);

    protected override void OnShowBegin()
    {
        if (contentScrollRect.Content is { } content)
            Initialize(content.Children.Count(static c => c.IsShown));
    }

    void OnScrolled()
    {
        // Halves round to the even page.
        int index = (int)MathF.Round(contentScrollRect.NormalizedPosition.x * (count - 1), MidpointRounding.ToEven);
        if (index == currentIndex)
            return;
        currentIndex = index;
        UpdateIndicators();
    }

    void UpdateIndicators()
    {
        for (int i = 0; i < indicatorsList.Count; i++)
            indicatorsList[i].IsInteractable = i != currentIndex;
    }
}
