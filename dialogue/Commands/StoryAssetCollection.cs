/*
 * Gathers the assets of a story by handing each command to the collector registered for it. The
 * constructor fills two lookups, one by command name and one by alias, and Collect uses both.
 * CollectAssets walks a whole program and fills the list in the resources, while AssetsOf runs the
 * same collectors for loose commands and returns a list of its own.
 */
using Duskmere;

namespace Nightlore;

/// <summary>A line or a command of a program.</summary>
/// <param name="Value">The line's id, or the command's text.</param>
public readonly record struct ScriptOperationInfo(string Node, string Value, AssetInfoInstruction Instruction);

/// <summary>Finds all that a story's commands will need, by asking the collector of each.</summary>
public sealed class StoryAssetCollection
{
    /// <summary>
    /// Ignores case, so scripts may write a command in either. A later collector with the same
    /// command name replaces the earlier one.
    /// </summary>
    private readonly Dictionary<string, IStoryCommandAssetProvider> commandLoader = new(StringComparer.OrdinalIgnoreCase);
    private readonly CommandAliases aliases = new();

    public StoryAssetCollection(IEnumerable<IStoryCommandAssetProvider> collectors)
    {
        foreach (var collector in collectors)
        {
            commandLoader[collector.Key.CommandName] = collector;
            aliases.Add(collector.Key);
        }
    }

    /// <summary>
    /// Keeps the order of nodes and steps; steps that are neither lines nor commands are left out.
    /// It is lazy, so the program is read while the result is being enumerated.
    /// </summary>
    public static IEnumerable<ScriptOperationInfo> SearchProgramForCommands(StoryProgram program)
    {
        foreach (var node in program.Nodes)
        {
            foreach (var step in node.Steps)
            {
                if (step is RunLineStep line)
                    yield return new(node.Name, line.Id, AssetInfoInstruction.RunLine);
                else if (step is RunCommandStep command)
                    yield return new(node.Name, command.Text, AssetInfoInstruction.RunCommand);
            }
        }
    }

    /// <summary>Once for each resources, until their list is emptied.</summary>
    /// <exception cref="StoryScriptException">Names the command whose collector failed.</exception>
    public void CollectAssets(StoryEventResources resources, StoryProgram? program)
    {
        // A list that already has entries counts as collected, even if they came from another
        // program. Empty it before collecting anew.
        if (program is null || resources.CollectedAssetInfo.Count > 0)
            return;
        foreach (var operation in SearchProgramForCommands(program))
        {
            if (operation.Instruction == AssetInfoInstruction.RunLine)
                resources.CollectedAssetInfo.Add(new(null, null, null, AssetInfoInstruction.RunLine) { LineID = operation.Value });
            else
                Collect(resources, operation);
        }
        // Choices are no line or command steps, so their pictures are taken from the program's
        // lines instead.
        foreach (var choice in program.Lines.Values.Where(static x => x.IsOption))
            CollectPicture(resources, choice);
    }

    /// <summary>What these commands show or play.</summary>
    public List<AssetInfo> AssetsOf(StoryEventResources resources, IEnumerable<string> commands)
    {
        // Passed to each collector in place of null, and not subject to the check for earlier
        // entries in CollectAssets. The node name is empty, as these commands belong to none.
        var assets = new List<AssetInfo>();
        foreach (var command in commands)
            Collect(resources, new("", command, AssetInfoInstruction.RunCommand), assets);
        return assets;
    }

    /// <summary>A choice names its picture as IMG does.</summary>
    private static void CollectPicture(StoryEventResources resources, StoryLineText choice)
    {
        var addresses = StoryPresets.CreateFunc_GetPresetAddress(resources.StoryPresets.ImageProps);
        var tag = Array.Find(choice.Tags, static x => x.StartsWith(DialogueScriptOptionsListPlaybackView.ImageTag, StringComparison.OrdinalIgnoreCase));
        // A picture may stand in the markup of the text or in a tag, whose prefix is cut off here.
        // Both are tried, so a choice with two different pictures adds both.
        string?[] names = [StoryMarkup.Parse(choice.Text).Find("image")?.Find("image"), tag?[DialogueScriptOptionsListPlaybackView.ImageTag.Length..]];
        foreach (var name in names)
        {
            if (resources.TryGetAssetPathByKey(name, addresses, out var key, out var address))
                resources.AddAssetPath<Engine.Sprite>(key, address);
        }
    }

    private void Collect(StoryEventResources resources, ScriptOperationInfo operation, List<AssetInfo>? assets = null)
    {
        try
        {
            // Localized before parsing, so the collectors see the command in its localized form.
            // Text that is no command is skipped silently.
            if (!DialogueUtility.TryCreateCommand(DialogueUtility.LocalizeCommand(operation.Value, resources), out var command))
                return;
            if (commandLoader.TryGetValue(command.KeyName, out var own))
                own.CollectAsset(resources, operation.Node, command, assets);
            // The command is rebuilt under its real name with the written word as alias: MOSAIC
            // CLEAR reaches the screen collector as SCREEN with alias MOSAIC, which its alias
            // tests depend on. A word that is both a command and an alias goes to each. The lookup
            // can't miss, as both tables are filled together.
            foreach (var name in aliases.CommandsBehind(command.KeyName))
                commandLoader[name].CollectAsset(resources, operation.Node, new(name, command.KeyName, command.Args), assets);
        }
        catch (Exception e)
        {
            throw new StoryScriptException($"Failed to get asset on command <<{operation.Value}>>", e);
        }
    }
}
