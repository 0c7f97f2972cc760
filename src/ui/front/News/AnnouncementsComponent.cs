using Cindermoor.Interop;
using Hollin;
using Hollin.Screens;
using Orrery.Meta;
using Announcement = Orrery.Meta.Announcement;

namespace Orrery.UI;

/// <summary>Pages of news with arrows and dots. The current one is marked as read.</summary>
public sealed class AnnouncementsComponent : Part
{
    public const float pageWidth = 1500,
        pageGap = 50;

    /// <summary>Less in wide windows.</summary>
    public static float pageHeight => math.min(1110, ScreenStack.current.CanvasSize.y - 170);

    readonly Button leftArrowButton = new(icon: "ChevronLeft") { Width = 96, Height = 110 },
        rightArrowButton = new(icon: "ChevronRight") { Width = 96, Height = 110 };
    readonly Part room = new()
    {
        Anchor = Place.Center,
        Width = pageWidth + pageGap,
        Height = pageHeight,
    };
    readonly ListPart<PageDot> indicatorsList = new(static () => new PageDot())
    {
        Arrangement = Arrangement.Row,
        Gap = 16,
        Anchor = Place.Bottom,
        Offset = new float2(0, -24),
    };

    Announcement[] announcements = [];
    Carousel? billboards;

    public AnnouncementsComponent()
    {
        (Width, Height) = (Length.Fill, Length.Fill);
        leftArrowButton.Pressed = () => OpenNextBillboard(billboards!.Page - 1);
        rightArrowButton.Pressed = () => OpenNextBillboard(billboards!.Page + 1);
        Children =
        [
            room,
            indicatorsList,
            new Row
            {
                Anchor = Place.Center,
                Width = pageWidth + pageGap + 96,
                Children = [leftArrowButton, new Space(), rightArrowButton],
            },
        ];
    }

    /// <summary>Unread news marked FirstShow lead, newest first; the others follow by id.</summary>
    public static Announcement[] Sort(IEnumerable<Announcement> news) =>
        [.. news.OrderBy(static item => item.data.FirstShow && !item.IsViewed() ? -item.data.Id : item.data.Id)];

    public void SetInfo()
    {
        announcements = Sort(Metagame.news.announcements.Value ?? []);
        room.RemoveAll();
        bool hasSeveral = announcements.Length > 1;
        (leftArrowButton.IsShown, rightArrowButton.IsShown) = (hasSeveral, hasSeveral);
        if (announcements.Length == 0)
        {
            indicatorsList.Clear();
            return;
        }
        billboards = new Carousel([
            .. announcements.Select(item => new Part { Children = [new BillboardComponent(item, OnRewardClaimed) { Anchor = Place.Center }] }),
        ])
        {
            Width = Length.Fill,
            Height = Length.Fill,
            ClipsChildren = false,
        };
        billboards.PageChanged += ShowPage;
        room.Add(billboards);
        indicatorsList.SetItems(hasSeveral ? announcements.Length : 0, (dot, i) => dot.Pressed = () => OpenBillboardByIndicator(i));
        ShowPage(0);
    }

    protected override void OnShowBegin() => SetInfo();

    void OpenBillboardByIndicator(int index) => billboards!.Page = index;

    void OpenNextBillboard(int index) => OpenBillboardByIndicator((index + announcements.Length) % announcements.Length);

    void ShowPage(int page)
    {
        for (int i = 0; i < indicatorsList.Count; i++)
            indicatorsList[i].SetCurrent(i == page);
        if (!announcements[page].IsViewed())
            announcements[page].MarkAsViewed();
    }

    void OnRewardClaimed(IReadOnlyList<RewardProto> rewards)
    {
        if (Metagame.news.announcements.Value is { Count: > 0 })
            SetInfo();
        else
            Screen?.Hide();
    }
}

/// <summary>A page's dot, longer for the current page.</summary>
public sealed class PageDot : Button
{
    public PageDot()
    {
        Style = null;
        Padding = 0;
        MinHeight = 0;
        Height = 22;
        Width = 22;
        Radius = 11;
        SetCurrent(false);
    }

    public void SetCurrent(bool isCurrent)
    {
        Width = isCurrent ? 54 : 22;
        IsInteractable = !isCurrent;
        var color = isCurrent ? Theme.Bone : Color.Hex("4C7480");
        Background = new Look(
            (painter, area) =>
            {
                painter.Fill(area, Theme.Ink, 11);
                painter.Fill(area.Inflate(-3), color, 8);
            }
        );
    }
}
