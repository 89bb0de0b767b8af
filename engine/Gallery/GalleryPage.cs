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
    /// <summary>How many words of the command line the page understands behind its name.</summary>
    public virtual int MostWords => 0;

    /// <summary>Fills the page; the root is a rect as large as the screen, on a canvas.</summary>
    public abstract void Build(SceneObject root);
}

/// <summary>Brings pages that have no class of their own. One with a class and the same name wins.</summary>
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
