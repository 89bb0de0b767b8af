/*
 * Maps controller names to XML files and reads a file when its controller is first asked for.
 * AddFolder fills the table of files; Get looks in the cache and then calls Read, which builds the
 * parameters first, then each layer's states, then the moves that refer to both. The readers pass
 * along a reference to the element in hand, so that Read can add its line to the error message. A
 * controller stays cached, and is shared by its users, until Reload.
 */
using System.Globalization;
using System.Xml;
using System.Xml.Linq;

namespace Nightlore.Engine;

/// <summary>The game's animation controllers by name: one XML file each, below the folders given.</summary>
public sealed class AnimationLibrary
{
    private readonly Dictionary<string, AnimationController> loaded = [];
    private readonly Dictionary<string, string> files = new(StringComparer.Ordinal);

    public IEnumerable<string> Names => files.Keys.Concat(loaded.Keys).Distinct();

    /// <summary>Earlier folders win. A name is the file's path below the folder, without its ending.</summary>
    public void AddFolder(string folder)
    {
        if (!Directory.Exists(folder))
            return;
        // `ui\door.xml` below the folder becomes `ui/door`, so names don't depend on the
        // platform's separator. TryAdd keeps the file of an earlier folder.
        foreach (var file in Directory.EnumerateFiles(folder, "*.xml", SearchOption.AllDirectories))
            files.TryAdd(Path.ChangeExtension(Path.GetRelativePath(folder, file), null).Replace('\\', '/'), file);
    }

    /// <exception cref="FormatException">Names the closest controller, or the mistake and its line.</exception>
    public AnimationController Get(string name)
    {
        if (loaded.TryGetValue(name, out var known))
            return known;
        if (!files.TryGetValue(name, out var file))
            throw new FormatException($"no animation is called '{name}'{NearMiss.Hint(name, Names)}");
        // Stored only when reading succeeds, so a file with a mistake is read again at the next
        // call.
        return loaded[name] = Read(name, File.ReadAllText(file), file);
    }

    /// <param name="file">The file's name for error messages.</param>
    public static AnimationController Read(string name, string text, string file = "text")
    {
        XElement? at = null;
        try
        {
            var root = XDocument.Parse(text, LoadOptions.SetLineInfo).Root!;
            // ToList runs the query here: the parameters must be complete before the moves are
            // checked against them, and errors must arise inside the try, with `at` on the right
            // element.
            var parameters = root.Elements().Where(x => x.Name.LocalName is "bool" or "trigger").Select(x => new AnimationParameter(
                Text(at = x, "name"), x.Name == "bool" ? AnimationParameterKind.Bool : AnimationParameterKind.Trigger, (bool?)x.Attribute("on") ?? false))
                    .ToList();
            var layers = root.Elements("layer").Select(x => ReadLayer(x, parameters, ref at)).ToList();
            return layers.Count > 0 ? new(name, parameters, layers) : throw new FormatException("it has no layer");
        }
        catch (Exception e) when (e is FormatException or XmlException or ArgumentException)
        {
            // `at` is still null when the XML itself can't be parsed; then only the parser's own
            // message can name the place.
            var line = at is IXmlLineInfo info && info.HasLineInfo() ? $", line {info.LineNumber}" : "";
            throw new FormatException($"The animation '{name}' ({file}{line}): {e.Message}", e);
        }
    }

    private static AnimationLayer ReadLayer(XElement layer, List<AnimationParameter> parameters, ref XElement? at)
    {
        at = layer;
        var name = Text(layer, "name");
        var states = new List<AnimationState>();
        foreach (var state in layer.Elements("state"))
            states.Add(ReadState(state, ref at));
        // ReadState has moved `at` on to the last state, but the next mistakes belong to the
        // layer.
        at = layer;
        if (states.Count == 0)
            throw new FormatException($"the layer '{name}' has no state");

        string Known(string state) => states.Exists(x => x.Name == state)
            ? state : throw new FormatException($"the layer '{name}' has no state '{state}'{NearMiss.Hint(state, states.Select(x => x.Name))}");

        var transitions = new List<AnimationTransition>();
        foreach (var element in layer.Elements("move"))
        {
            at = element;
            var when = ((string?)element.Attribute("when") ?? "").Split([' ', ','], StringSplitOptions.RemoveEmptyEntries);
            // `open !locked` asks for open to be true and locked to be false. The split removes
            // empty pieces, so x[0] exists.
            var conditions = Array.ConvertAll(when, static x => new AnimationCondition(x.TrimStart('!'), x[0] != '!'));
            // Conditions are structs: when all names are known, FirstOrDefault gives a default one
            // whose Parameter is null, and the pattern doesn't match.
            if (conditions.FirstOrDefault(x => !parameters.Exists(y => y.Name == x.Parameter)).Parameter is { } unknown)
                throw new FormatException($"no parameter is called '{unknown}'{NearMiss.Hint(unknown, parameters.Select(x => x.Name))}");
            var exit = Number(element, "exit");
            // Without either, the move would hold in every frame and leave its state at once.
            if (when.Length == 0 && exit is null)
                throw new FormatException("a move needs a condition ('when') or an end ('exit')");
            transitions.Add(new((string?)element.Attribute("from") is { } from ? Known(from) : null, Known(Text(element, "to")),
                conditions, exit, Number(element, "seconds") ?? 0));
        }
        at = layer;
        return new(name, Number(layer, "weight") ?? 1, states, Known((string?)layer.Attribute("default") ?? states[0].Name), [.. transitions]);
    }

    private static AnimationState ReadState(XElement state, ref XElement? at)
    {
        var tracks = new List<AnimationTrack>();
        var calls = new List<AnimationCall>();
        var behaviours = new List<StateBehaviour>();
        foreach (var part in state.Elements())
        {
            at = part;
            switch (part.Name.LocalName)
            {
                case "key":
                    tracks.Add(new((string?)part.Attribute("on") ?? "", Text(part, "property"), AnimationCurve.Parse(Text(part, "at"))));
                    break;
                case "call":
                    calls.Add(new(Number(part, "at") ?? 0, Text(part, "method"), (string?)part.Attribute("with")));
                    break;
                // Comes after key and call, which therefore win over a type of that name. The
                // instance becomes part of the cached controller, so animators that share the
                // controller share it, along with what its fields hold.
                case var name when TypeRegistry.Find(name, typeof(StateBehaviour)) is { } type:
                    behaviours.Add((StateBehaviour)Activator.CreateInstance(type)!);
                    break;
                case var name:
                    throw new FormatException(
                        $"'{name}' is neither key, call nor a state behaviour{NearMiss.Hint(name, TypeRegistry.NamesOf(typeof(StateBehaviour)))}");
            }
        }
        at = state;
        return new(new(Text(state, "name"), [.. tracks], [.. calls], Number(state, "length"), (bool?)state.Attribute("loop") ?? false), [.. behaviours]);
    }

    private static string Text(XElement element, string attribute) =>
        (string?)element.Attribute(attribute) ?? throw new FormatException($"<{element.Name}> lacks '{attribute}'");

    private static float? Number(XElement element, string attribute)
    {
        if ((string?)element.Attribute(attribute) is not { } text)
            return null;
        return float.TryParse(text, CultureInfo.InvariantCulture, out var number) ? number : throw new FormatException($"'{text}' is no number");
    }

    /// <summary>Forgets what was loaded from files.</summary>
    public void Reload()
    {
        // Only the cache is emptied: the next Get reads the file again, while animators keep the
        // controller they already have.
        foreach (var name in files.Keys)
            loaded.Remove(name);
    }
}
