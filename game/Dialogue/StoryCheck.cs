/*
 * Checks story files without playing them: it compiles each, compares the words of its commands
 * with the known ones, and looks up the assets they ask for in the library. Read does this for one
 * file through Find, whose mistakes have no column until Locate adds it. FindInAll calls Read for
 * each file and then compares saved variables across the stories, for which it needs their
 * programs first. FindUnreadable is static and only compiles, so it needs none of the services
 * that the constructor builds and Dispose releases.
 */
using Autofac;
using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// Reads stories as the game would, and reports what is wrong: lines that can't be read, names that lead nowhere, words that a command doesn't know.
/// </summary>
public sealed class StoryCheck : IDisposable
{
    private readonly IContainer services;
    private readonly AssetLibrary library;
    /// <summary>
    /// Blocks until the presets are read, since a field initializer can't await.
    /// </summary>
    private readonly StoryPresets presets = new FolderStoryPresets().ReadAsync().Result;
    private readonly StoryAssetCollection collection;
    private readonly StoryWords words;

    public StoryCheck(Host host)
    {
        var builder = new ContainerBuilder();
        SampleServices.Add(builder, new SceneObject("Stories"));
        // StoryWords takes an IPopupFactory, which AddSample doesn't register, so the popups and
        // their routes are added here.
        builder.RegisterType<PopupFactory>().AsSelf().AsImplementedInterfaces().SingleInstance();
        PopupViewsLifetimeConfiguration.Register(builder, PopupViewsConfigurationAsset.Load(Path.Combine(Engine.ContentFolder.Find(), "routes")));
        StoryServices.AddSample(builder, host);
        services = builder.Build();
        library = host.Part<AssetLibrary>();
        collection = new(services.Resolve<IEnumerable<IStoryCommandAssetProvider>>());
        words = new(services.Resolve<IEnumerable<StoryCommandKeyBase>>(), host.Part<TemplateLibrary>(), services.Resolve<IPopupFactory>());
    }

    /// <summary>Without looking up any name.</summary>
    public static IEnumerable<StoryMistake> FindUnreadable()
    {
        foreach (var file in StoryFolder.FilesIn(Engine.ContentFolder.Find()))
        {
            // C# allows no yield return inside a try that has a catch, so the mistakes are carried
            // out of it and handed on below.
            var mistakes = Array.Empty<StoryMistake>();
            try
            {
                StoryCompiler.Read(file);
            }
            catch (StoryScriptException e)
            {
                mistakes = [.. Locate(e.Mistakes, file)];
            }
            foreach (var mistake in mistakes)
                yield return mistake;
        }
    }

    /// <summary>All stories of the content, with what they save for each other.</summary>
    public IEnumerable<StoryMistake> FindInAll()
    {
        var programs = new List<StoryProgram>();
        foreach (var file in StoryFolder.FilesIn(Engine.ContentFolder.Find()))
        {
            var (program, mistakes) = Read(file);
            foreach (var mistake in mistakes)
                yield return mistake;
            // Only stories that could be read take part in the comparison below, with what they
            // write and what they read.
            if (program is not null)
                programs.Add(program);
        }

        // Gathered from all programs before any is checked, because one story may read what a
        // later file sets. Variables without the prefix for custom saves are left out on both
        // sides.
        var saved = programs.SelectMany(static x => x.Writes).Where(DialogueVariableStorage.IsVariableCustomSavePrefix).ToHashSet();
        foreach (var program in programs)
        {
            // Locate gets one mistake and so returns exactly one, which makes the index 0 valid.
            foreach (var (variable, row) in program.Reads.Where(x => DialogueVariableStorage.IsVariableCustomSavePrefix(x.Key) && !saved.Contains(x.Key)))
                yield return Locate(
                    [new(program.Name + StoryProgram.FileEnding, row, $"no story sets '{variable}'{NearMiss.Hint(variable, saved)}") { Word = variable }],
                    Path.Combine(StoryFolder.PathIn(Engine.ContentFolder.Find()), program.Name + StoryProgram.FileEnding))[0];
        }
    }

    /// <returns>No program when the file can't be read.</returns>
    public (StoryProgram? Program, IReadOnlyList<StoryMistake> Mistakes) Read(string file)
    {
        try
        {
            var program = StoryCompiler.Read(file);
            return (program, Locate(Find(program), file));
        }
        catch (StoryScriptException e)
        {
            // What the compiler could still make out is checked as well, so that its other
            // mistakes show in the same run. This needs a start node; without one, only the
            // compiler's mistakes are reported. The program stays null either way.
            var others = e.Readable is { } readable && readable.Nodes.Any(static x => x.Name == StoryProgram.StartNode) ? Find(readable) : [];
            return (null, Locate(e.Mistakes.Concat(others), file));
        }
    }

    /// <summary>Sorts mistakes by their place in the file: at the word that is wrong, or else where its row begins.</summary>
    private static IReadOnlyList<StoryMistake> Locate(IEnumerable<StoryMistake> mistakes, string file)
    {
        var rows = File.ReadAllLines(file);
        // Rows count from 1, so row 1 is rows[0]; a row beyond the end of the file is taken as
        // empty and gives column 1. Equal mistakes are reported once.
        return [.. mistakes.Select(x => x with { Column = ColumnOf(x, rows.ElementAtOrDefault(x.Row - 1) ?? "") + 1 }).Distinct()
            .OrderBy(static x => x.Row).ThenBy(static x => x.Column)];
    }

    /// <summary>
    /// Counts from 0; Locate adds the 1. In a row of two spaces and "show Wes", the word "Wes"
    /// gives 7 and so column 8, while a mistake with no word, or one that isn't in the row, gives 2
    /// and so column 3.
    /// </summary>
    private static int ColumnOf(StoryMistake mistake, string row) =>
        mistake.Word is { } word && row.IndexOf(word, StringComparison.Ordinal) is >= 0 and var place ? place : row.Length - row.TrimStart().Length;

    public IEnumerable<StoryMistake> Find(StoryProgram program)
    {
        var story = new StoryEventScriptHeaders(program.Name, program);
        story.ApplyPresets(presets);
        foreach (var mistake in words.FindMistakes(story, presets))
            yield return mistake;

        var resources = new StoryEventResources(program.Name, presets, services.Resolve<StandardAssetScope>(), services.Resolve<IEngineLocalization>());
        resources.InitializeVoicesLocation(story);
        collection.CollectAssets(resources, program);
        // An asset without an address is passed over here; one with an address is a mistake when
        // the library finds no location of its type there.
        foreach (var asset in resources.CollectedAssetInfo.Where(x => x.Address is not null && library.FindLocations(x.Address, x.Type!).Count == 0))
        {
            // A collected asset isn't traced back to its command, so the row is that of the first
            // command whose text contains the key, or the address if there is no key. Row 1 stands
            // in when none does.
            var row = program.Nodes.SelectMany(static x => x.Steps).OfType<RunCommandStep>()
                .FirstOrDefault(x => x.Text.Contains(asset.Key ?? asset.Address!))?.Row ?? 1;
            yield return new(program.Name + StoryProgram.FileEnding, row,
                $"'{asset.Key}' leads to '{asset.Address}', which is no {asset.Type!.Name}")
            { Word = asset.Key };
        }
    }

    public void Dispose() => services.Dispose();
}
