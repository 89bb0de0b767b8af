/*
 * Drives a pager of lists whose data it also holds. ShowPage is the one route to a page change:
 * the start, wired calls and the end of a swipe in OnUpdate lead there, and it moves the tab
 * highlight before it tweens the pager. Letters grows at both ends, as Write appends and
 * FetchOlder inserts at the front. Friends stays null until page 2 is first shown or
 * WaitForFriends is called.
 */
using CommunityToolkit.Mvvm.Input;
using Nightlore.Engine;

namespace Brindle;

/// <summary>Shows four lists side by side in a pager: texts of every length, a grid, friends that take time to load, and a chat.</summary>
public sealed partial class ListsPageView : ObservableComponent
{
    private const float PostTime = 2;
    private const int LettersPerHour = 12;

    [Authored] private ScrollViewBase pager = null!;
    [Authored] private SceneObject[] tabs = [];
    [Authored] private ScrollViewBase letters = null!;

    private int page = -1;
    private int chosenTale = -1;
    private int writtenLetters;
    private int olderLetters;
    private bool wasDragging;
    private Task<List<ListsPageFriend>>? friends;

    public ListModel<ListsPageTale> Tales { get; } = new(Enumerable.Range(0, 1000).Select(ListsPageTexts.Tale).ToList());
    public ListModel<ListsPageTreasure> Treasures { get; } = new(Enumerable.Range(0, 300).Select(ListsPageTexts.Treasure).ToList());
    public ListModel<ListsPageLetter> Letters { get; } = [];
    public Task<List<ListsPageFriend>>? Friends { get => friends; private set => SetProperty(ref friends, value); }
    public int ChosenTale { get => chosenTale; private set => SetProperty(ref chosenTale, value); }

    [Wired]
    public void ShowPage(int index)
    {
        // Before the first call the page is -1, so there is no tab to reset.
        if (page >= 0)
            ShowChosen(tabs[page], false);
        page = Math.Clamp(index, 0, tabs.Length - 1);
        ShowChosen(tabs[page], true);
        // An earlier tween must end first, or two would write the scroll position in turn. The
        // target below is a fraction: with four tabs, page 2 scrolls to 2/3.
        Tween.CancelAll(pager.SceneObject);
        Tween.Value(pager.SceneObject, pager.horizontalNormalizedPosition, (float)page / (tabs.Length - 1), 0.25f,
            x => pager.horizontalNormalizedPosition = x).Ease("OutCubic");
        if (page == 2 && Friends is null)
            WaitForFriends();
    }

    [Wired]
    public void WaitForFriends() => Friends = FetchFriendsAsync();

    [Wired]
    public void Write() => Letters.Add(ListsPageTexts.Letter(writtenLetters++, isOwn: true));

    protected override void OnAwake()
    {
        for (var i = 0; i < 2 * LettersPerHour; i++)
            Letters.Add(ListsPageTexts.Letter(writtenLetters++, isOwn: i % 3 == 0));
        // Twelve letters come at a time until 240 older ones are there. A list that still fits its
        // view asks for none.
        letters.onValueChanged.AddListener(position =>
        {
            // Near the upper end, older letters are added.
            if (position.Y > 0.9f && olderLetters < 20 * LettersPerHour && letters.ContentBounds.Height > letters.ViewBounds.Height)
                FetchOlder();
        });
    }

    protected override void OnStarted() => ShowPage(0);

    /// <summary>
    /// Rounds the position in pages, shifted by at most half a page for speed. With four tabs,
    /// position 0.4 is page 1.2; a velocity of -1500 makes it 1.7, so page 2 is shown.
    /// </summary>
    protected override void OnUpdate()
    {
        // After a swipe, the pager stops at the page that the swipe points to.
        if (wasDragging && !pager.Dragging)
            ShowPage((int)MathF.Round(pager.horizontalNormalizedPosition * (tabs.Length - 1) - Math.Clamp(pager.velocity.X / 1500, -0.5f, 0.5f)));
        // Stored last, so the test above compares with the previous update and fires once per
        // drag.
        wasDragging = pager.Dragging;
    }

    [RelayCommand]
    private void ChooseTale(int index) => ChosenTale = ChosenTale == index ? -1 : index;

    private void FetchOlder()
    {
        // Each letter goes in front of the last, so the numbers run -12 to -1 from the top after
        // one batch.
        for (var i = 0; i < LettersPerHour; i++)
            Letters.Insert(0, ListsPageTexts.Letter(-++olderLetters, isOwn: i % 4 == 0));
    }

    private static async Task<List<ListsPageFriend>> FetchFriendsAsync()
    {
        await Wait.Seconds(PostTime);
        return ListsPageTexts.Friends();
    }

    internal static void ShowChosen(SceneObject tab, bool isChosen)
    {
        tab.Transform.Find("Chosen")!.SceneObject.SetActive(isChosen);
        var label = tab.Transform.Find("ChosenLabel")!.SceneObject;
        label.SetActive(isChosen);
        label.GetComponent<Label>()!.Text = tab.Transform.Find("Label")!.GetComponent<Label>()!.Text;
        tab.Transform.Find("Label")!.SceneObject.SetActive(!isChosen);
    }
}
