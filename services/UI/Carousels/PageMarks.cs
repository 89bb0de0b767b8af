using Nightlore.Engine;

namespace Nightlore;

/// <summary>A mark for each page, a long one for that which is shown. A single page needs none.</summary>
public sealed class PageMarks : Component
{
    private const float Width = 12;
    private const float WidthNow = 44;

    [Authored] private SceneObject mark = null!;

    private readonly List<SceneObject> marks = [];

    public void Show(int count, int current)
    {
        while (marks.Count < count)
            marks.Add(ObjectCopier.Copy(mark, Transform));
        for (var i = 0; i < marks.Count; i++)
        {
            marks[i].SetActive(i < count && count > 1);
            marks[i].GetComponent<Panel>()!.Style = i == current ? "page-mark-now" : "page-mark";
            marks[i].GetComponent<LayoutElement>()!.PreferredWidth = i == current ? WidthNow : Width;
        }
    }

    protected override void OnCreated() => mark.SetActive(false);
}
