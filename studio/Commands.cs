/*
 * Runs the studio's command line and turns its outcome into an exit code: 0 for success, 1 for
 * mistakes in the content, 2 for wrong arguments. Run reads the arguments from left to right, then
 * either draws one picture through Show or, with no command word, makes the world's files through
 * Make. Checking stories leaves this path early, straight from the argument loop.
 */
using System.Diagnostics;

namespace Nightlore.Studio;

public static class Commands
{
    private const string Usage = "studio [--content FOLDER] [--out FOLDER] [--only NAME] [stories|sheet|small|stage|places|icons [FILE]]";

    public static int Run(string[] args, IMaker[] makers)
    {
        string content = "content", output = "artifacts/world";
        string? only = null, command = null, file = null;
        // The loop advances i a second time when an option takes its value, so "--only fox sheet"
        // is read as two steps.
        for (var i = 0; i < args.Length; i++)
        {
            // "is" with its "or" patterns binds tighter than "&&", so the length test covers all
            // three options. It keeps args[++i] below from running past the end.
            if (args[i] is "--content" or "--out" or "--only" && i + 1 == args.Length)
            {
                Console.Error.WriteLine($"{args[i]} needs a value. Usage: {Usage}");
                return 2;
            }
            switch (args[i])
            {
                case "--content": content = args[++i]; break;
                case "--out": output = args[++i]; break;
                case "--only": only = args[++i]; break;
                // Returns at once, so --content only counts if it comes before this word.
                case "stories": return CheckStories(content);
                // Only the first such word becomes the command. In "sheet icons" the second falls
                // through to the next case and names the file.
                case var word when command is null && word is "sheet" or "places" or "icons" or "small" or "stage": command = word; break;
                case var path when command is not null && file is null: file = path; break;
                case var other:
                    Console.Error.WriteLine($"\"{other}\" is not known. Usage: {Usage}");
                    return 2;
            }
        }

        try
        {
            // The default picture lands beside the output folder, not in it: "artifacts/world" and
            // "sheet" give artifacts/sheet.png.
            if (command is not null)
                Show(command, content, output, file ?? Path.Combine(output, "..", $"{command}.png"), only);
            else
                Make(content, output, makers, only);
            return 0;
        }
        catch (Exception e) when (e is ArgumentException or InvalidOperationException or InvalidDataException or IOException)
        {
            // In this format, the build lists the message among its own errors.
            foreach (var line in e.Message.Split('\n'))
                Console.Error.WriteLine($"studio : error WORLD : {line}");
            return 1;
        }
    }

    private static void Make(string content, string output, IMaker[] makers, string? only)
    {
        var watch = Stopwatch.StartNew();
        var workshop = new Workshop(content, output, makers);
        workshop.Advanced += static (done, all) => Console.WriteLine($"Drawing {done} of {all}");
        var (made, all) = workshop.Run(only);
        Console.WriteLine($"{made} of {all} files made in {watch.Elapsed.TotalSeconds:0.0} s: {output}");
    }

    private static void Show(string command, string content, string output, string file, string? only)
    {
        // The full path resolves ".." and gives a bare file name a folder to create.
        Directory.CreateDirectory(Path.GetDirectoryName(Path.GetFullPath(file))!);
        // The last branch takes whatever is left, so a new command word in Run needs its own
        // branch here.
        if (command == "places") Sheet.Places(file, only);
        else if (command == "small") Sheet.Small(Cast.Load(Path.Combine(content, "cast")), file, only);
        else if (command == "stage") Sheet.Stage(Cast.Load(Path.Combine(content, "cast")), file, only);
        else if (command == "icons") Sheet.Icons(output, file, only);
        else Sheet.People(Cast.Load(Path.Combine(content, "cast")), file, only);
        Console.WriteLine(Path.GetFullPath(file));
    }

    /// <summary>Prints every mistake in the stories, and gives ids to lines that have none.</summary>
    private static int CheckStories(string content)
    {
        var mistakes = 0;
        foreach (var file in StoryFolder.FilesIn(content))
        {
            try
            {
                // Complete throws before anything is written, so a story with mistakes stays
                // untouched while the loop goes on to the next.
                var (text, added) = StoryIds.Complete(File.ReadAllText(file), file);
                if (added == 0) continue;
                File.WriteAllText(file, text);
                Console.WriteLine($"{file}: {added} new {(added == 1 ? "id" : "ids")}");
            }
            catch (StoryScriptException e)
            {
                mistakes += e.Mistakes.Count;
                Console.Error.WriteLine(e.Message);
            }
        }
        return mistakes == 0 ? 0 : 1;
    }
}
