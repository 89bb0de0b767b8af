using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Keeps a tab for each page of limited missions. Next week's page takes the tab of the last one.</summary>
public sealed class LimitedMissionClientPageTabsAndContentProvider : Component
{
    private const string Content = "LimitedMission";

    [Authored] private TabGroupDynamicProvider TabGroupDynamicProvider = null!;
    [Authored] private PropertyBindingReference<List<LimitedMissionPageClient>> m_LimitedPages = new();

    /// <summary>By the page's title, which stays the same from week to week; null while the tab is being made.</summary>
    private readonly Dictionary<string, (Tab Tab, LimitedMissionTabPage Content)?> tabs = [];

    protected override void OnStarted() => m_LimitedPages.Bind(this, ShowPages);

    protected override void OnDestroyed() => m_LimitedPages.Unbind(ShowPages);

    private static string TitleOf(LimitedMissionPageClient page) => string.IsNullOrEmpty(page.LocalizeNameKey) ? page.Name : page.LocalizeNameKey;

    private void ShowPages(List<LimitedMissionPageClient>? shown)
    {
        foreach (var (title, made) in tabs)
        {
            if (made is not var (tab, content))
                continue;
            var page = shown?.Find(x => TitleOf(x) == title);
            if (page is null && tab.isOn)
                TabGroupDynamicProvider.TabGroup.CurrentTab = TabGroupDynamicProvider.TabGroup.Tabs[0];
            tab.SceneObject.SetActive(page is not null);
            if (page is null || page.Name == content.Page?.Name)
                continue;
            tab.SceneObject.Name = $"Tab {page.Name}";
            content.Show(page);
        }
        AddTabsAsync(shown ?? []).Forget();
    }

    /// <summary>Adds missing tabs one after another, so that they keep the order of the pages.</summary>
    private async Task AddTabsAsync(List<LimitedMissionPageClient> shown)
    {
        foreach (var page in shown)
        {
            var title = TitleOf(page);
            if (!tabs.TryAdd(title, null))
                continue;
            var (tab, content) = await TabGroupDynamicProvider.CreateTabAndContent(page.Name, "UI/" + title, Content);
            var shownPage = content.GetComponent<LimitedMissionTabPage>()!;
            shownPage.Dot = tab.GetComponentInChildren<NotificationDot>();
            shownPage.Show(page);
            tabs[title] = (tab, shownPage);
            GetComponentInParent<MissionView>()?.OnTabAdded(tab);
        }
    }
}
