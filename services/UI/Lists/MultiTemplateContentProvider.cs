using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A list whose rows choose among several templates.</summary>
public abstract class MultiTemplateContentProvider<T> : ListModelContentProvider<T>
{
    [Authored] private List<RectTransform> m_Templates = [];

    protected IReadOnlyList<RectTransform> Templates => m_Templates;

    /// <summary>The number of the row's template; negative for the usual one.</summary>
    protected abstract int GetPoolIndexForData(int row);

    protected override void OnCreated()
    {
        base.OnCreated();
        foreach (var template in m_Templates)
            ContentLayoutUtility.ApplyTemplateProperties(template, ContentLayoutTransform);
    }

    protected override RectTransform? GetItemTemplate(int index, RectTransform? existingElement) =>
        existingElement?.GetComponent<IListElement>()?.Template ?? TemplateFor(index);

    protected override SceneObject GetTemplateAt(int rowAt) => TemplateFor(rowAt).SceneObject;

    private RectTransform TemplateFor(int row) => GetPoolIndexForData(row) is >= 0 and var index ? m_Templates[index] : ItemTemplate;
}
