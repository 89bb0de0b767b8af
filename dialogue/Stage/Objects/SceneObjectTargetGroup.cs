/*
 * Changes a camera's target group by command: first its modes, then its members. Members are named
 * by paths, which are looked up below the DialogueScene that holds this object. The group is
 * switched on and off together with this component.
 */
using System.Globalization;
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Lets scripts change the members of a camera's target group.</summary>
public sealed class SceneObjectTargetGroup : Component, IDialogueSceneObjectCommandReceiver
{
    /// <summary>
    /// The keys that OnCommandReceived looks for; a new one belongs in both places.
    /// </summary>
    internal const string Words = "Add= Remove= PositionMode= RotationMode= UpdateMethod=";

    [Authored] private TargetGroup? targetGroup;

    /// <summary>
    /// Without an authored group, takes the one on the same object and keeps it. OnEnabled already
    /// asks for it, so a missing group is reported then and not only at the first command.
    /// </summary>
    public TargetGroup TargetGroup =>
        (targetGroup != null ? targetGroup : targetGroup = GetComponent<TargetGroup>())
        ?? throw new InvalidOperationException($"'{SceneObject.Path}' needs a {nameof(Engine.TargetGroup)} to change; add one to its template.");

    public void OnCommandReceived(IRunDialogueCommandContext context)
    {
        var command = context.Command;
        // Case doesn't matter, but an unknown name throws, and the rest of the command isn't
        // carried out.
        if (command.ValueForKey("PositionMode") is { } position)
            TargetGroup.PositionMode = Enum.Parse<GroupPosition>(position, ignoreCase: true);
        if (command.ValueForKey("RotationMode") is { } rotation)
            TargetGroup.RotationMode = Enum.Parse<GroupRotation>(rotation, ignoreCase: true);
        if (command.ValueForKey("UpdateMethod") is { } update)
            TargetGroup.UpdateMethod = Enum.Parse<GroupUpdate>(update, ignoreCase: true);

        // Add goes before Remove: a command with both only adds. Success means that the word was
        // understood, even if no path was found.
        if (command.ValueForKey("Add") is { } added)
        {
            EntriesOf(added).ForEach(Add);
            context.Success = true;
        }
        else if (command.ValueForKey("Remove") is { } removed)
        {
            EntriesOf(removed).ForEach(Remove);
            context.Success = true;
        }
    }

    protected override void OnEnabled() => TargetGroup.Enabled = true;

    protected override void OnDisabled() => TargetGroup.Enabled = false;

    private static List<string> EntriesOf(string text)
    {
        var entries = new List<string>();
        // Text that isn't a list counts as a single entry.
        return CommonCommandHandlers.TryGetListFromString(text, entries) ? entries : [text];
    }

    /// <summary>A path below the scene, with a weight and a radius if need be.</summary>
    private void Add(string entry)
    {
        // "Hero, 2, 0.5" gives weight 2 and radius 0.5; "Hero" alone gives 1 and 0. Empty parts
        // are dropped before counting, so "Hero,,3" means weight 3.
        var parts = entry.Split(',', StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries);
        if (Find(parts.FirstOrDefault()) is not { } target)
            return;
        var (weight, radius) = (NumberOf(parts, 1, 1), NumberOf(parts, 2, 0));
        // A member that is there already gets the new numbers instead of being entered twice.
        if (TargetGroup.FindMember(target) is { } member)
            (member.Weight, member.Radius) = (weight, radius);
        else
            TargetGroup.AddMember(target, weight, radius);
    }

    private void Remove(string path)
    {
        if (Find(path) is { } target)
            TargetGroup.RemoveMember(target);
    }

    /// <summary>
    /// Null if there is no scene above or nothing has this path; callers then skip the entry.
    /// </summary>
    private Transform? Find(string? path) =>
        GetComponentInParent<DialogueScene>() is { } scene && scene.Transform.TryFindRecursive(path, out var found) ? found : null;

    /// <summary>
    /// Read with a decimal point whatever the system's language; a missing or unreadable number
    /// gives the fallback.
    /// </summary>
    private static float NumberOf(string[] parts, int index, float otherwise) =>
        index < parts.Length && float.TryParse(parts[index], CultureInfo.InvariantCulture, out var value) ? value : otherwise;
}
