namespace Nightlore.Engine;

/// <summary>On the root of a template that frames others: objects that a template puts into it go to its slot instead of the root.</summary>
public class TemplateFrame : Component
{
    [Authored] private SceneObject slot = null!;

    public SceneObject Slot => slot;
}
