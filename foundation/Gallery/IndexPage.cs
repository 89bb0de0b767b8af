/*
 * Builds the gallery's start page from templates. The names of the pages, without the index
 * itself, are grouped, and each group gets a heading and a grid of buttons that open their page by
 * name.
 */
using Nightlore.Engine;

namespace Brindle;

/// <summary>The list to pick a page from. Going back from a page leads here.</summary>
[Gallery("Gallery")]
public sealed class IndexPage : GalleryPage
{
    public override void Build(SceneObject root)
    {
        var pages = root.Host.Part<GalleryPages>();
        var templates = root.Host.Part<TemplateLibrary>();
        var page = ObjectCopier.Copy(templates.Get("Gallery/Index"), root.Transform);
        // The template must keep this path; otherwise the build stops here with a clear message.
        var list = page.Transform.Find("Pages/Viewport/List") ?? throw new InvalidOperationException("Gallery/Index has no List.");
        // Only the groups are sorted. Within a group, the pages keep the order of Names.
        foreach (var group in pages.Names.Where(x => x != "Gallery").GroupBy(pages.GroupOf).OrderBy(x => x.Key))
        {
            ObjectCopier.Copy(templates.Get("Gallery/Heading"), list).GetComponentInChildren<Label>()!.Text = group.Key;
            var grid = ObjectCopier.Copy(templates.Get("Gallery/Group"), list);
            foreach (var name in group)
            {
                var entry = ObjectCopier.Copy(templates.Get("Gallery/Entry"), grid.Transform);
                entry.Name = name;
                entry.GetComponentInChildren<Label>()!.Text = name;
                entry.GetComponentInChildren<Button>()!.OnClick.AddListener(() => pages.Open(name));
            }
        }
    }
}
