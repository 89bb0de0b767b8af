using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The days of a track in rows. Cells are made once and filled anew.</summary>
public sealed class LoginBonusTrack : Component
{
    [Authored] private List<int> m_AmountsPerTrack = [];
    [Authored] private List<SceneObject> m_ItemTemplatePerTrack = [];
    [Authored] private List<RectTransform> m_Tracks = [];
    private readonly List<LoginBonusItemListElement> m_ListElements = [];

    [Inject] private InjectableInstantiator instantiator = null!;
    [Inject] private IPopupFactory popupFactory = null!;

    public LoginBonusDetails? Details { get; private set; }

    public void UpdateTrackWithDetails(LoginBonusDetails details)
    {
        MakeCells();
        Details = details;
        for (var i = 0; i < m_ListElements.Count; i++)
        {
            var cell = m_ListElements[i];
            // Cells beyond a shorter track are hidden.
            cell.SceneObject.SetActive(i < details.Bonus.Count);
            if (i >= details.Bonus.Count)
                continue;
            (cell.Index, cell.Item) = (i, details.Bonus[i]);
            cell.OnUpdated();
        }
    }

    protected override void OnCreated() => MakeCells();

    private void MakeCells()
    {
        if (m_ListElements.Count > 0)
            return;
        for (var row = 0; row < m_Tracks.Count; row++)
        {
            for (var i = 0; i < m_AmountsPerTrack[row]; i++)
            {
                var cell =
                    instantiator.Builder(m_ItemTemplatePerTrack[row]).SetParent(m_Tracks[row], false).Instantiate()!.GetComponent<LoginBonusItemListElement>()!;
                (cell.Track, cell.Index, cell.PopupFactory) = (this, i, popupFactory);
                m_ListElements.Add(cell);
                cell.SceneObject.SetActive(true);
            }
        }
    }
}
