namespace Nightlore.Engine;

/// <summary>A small scene that shows one widget or feature with sample data. Found by itself, opened by its name.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class GalleryAttribute(string name, string group = "Engine") : Attribute
{
    public string Name { get; } = name;
    public string Group { get; } = group;
}

public abstract class GalleryPage
{
    /// <summary>The number of words that the page accepts after its name on the command line.</summary>
    public virtual int MaxWords => 0;

    /// <summary>Fills the page; the root is a rect as large as the screen, on a canvas.</summary>
    public abstract void Build(SceneObject root);
}

/// <summary>Supplies pages that have no class of their own. If a page with a class has the same name, that one is used.</summary>
public interface IGallerySource
{
    IEnumerable<(string Name, string Group, Func<GalleryPage> Create)> Find();
}

/// <summary>A page that is one template file.</summary>
public abstract class TemplatePage(string template) : GalleryPage
{
    public override void Build(SceneObject root) =>
        ObjectCopier.Copy(root.Host.Part<TemplateLibrary>().Get(template), root.Transform);
}
