namespace Nightlore.Engine;

/// <summary>
/// Marks the root of a template that frames the content of others: objects that another template adds to it are put into its slot, not below the root.
/// </summary>
public class TemplateFrame : Component
{
    [Authored] private SceneObject slot = null!;

    public SceneObject Slot => slot;
}
