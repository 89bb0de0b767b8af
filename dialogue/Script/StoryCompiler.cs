/*
 * Compiles a story's text in one pass over its rows, followed by checks that need the whole story.
 * Run reads node after node; ReadBlock and Read turn rows into a flat list of steps, in which
 * conditions and choices become jumps to step numbers. Along the way, jumps, settings and
 * expressions are collected, so that afterwards targets can be checked and types inferred. All
 * reading methods share the position 'at' and must move it forward. Mistakes are gathered instead
 * of thrown, and Compile throws them together at the end.
 */
using System.Security.Cryptography;
using System.Text;
using System.Text.RegularExpressions;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// Turns a story's file into a program. All mistakes are reported together, each with its line.
/// </summary>
public sealed partial class StoryCompiler
{
    /// <summary>
    /// Marks an id made from the row number, for a text that has none of its own yet.
    /// </summary>
    private const string MissingIdPrefix = "~";

    /// <summary>In a command: the reader decides whether to take a call, which is a choice, too.</summary>
    private const string Call = "INCOMING";

    private readonly string file;
    private readonly string name;
    /// <summary>
    /// Hash of the entire text, so that any edit changes it, unlike Edition.
    /// </summary>
    private readonly string textEdition;
    private readonly List<StoryRow> rows;
    private readonly List<StoryMistake> mistakes = [];
    private readonly StoryTypes types;
    /// <summary>
    /// Kept with their rows until all nodes are read, because InferTypes goes through them
    /// repeatedly.
    /// </summary>
    private readonly List<(int Row, StoryExpression Expression, StoryValueType Needed)> expressions = [];
    /// <summary>
    /// Holds both 'set' and 'declare', since either shows a variable's type.
    /// </summary>
    private readonly List<(int Row, string Variable, StoryExpression Value)> settings = [];
    /// <summary>
    /// By id, including the prefix.
    /// </summary>
    private readonly Dictionary<string, StoryLineText> lines = [];
    private readonly Dictionary<string, StoryValue> declared = [];
    /// <summary>
    /// Checked after reading, since a jump may lead to a node further down.
    /// </summary>
    private readonly List<(int Row, string Node)> jumps = [];
    /// <summary>
    /// Index of the next unread row. The loops end only because each row read moves it on.
    /// </summary>
    private int at;

    private StoryCompiler(string text, string file)
    {
        this.file = Path.GetFileName(file);
        name = Path.GetFileNameWithoutExtension(file);
        textEdition = EditionOf(text);
        rows = StoryRow.Read(text);
        types = new((row, message) => Report(row, message));
    }

    private StoryRow? Next => at < rows.Count ? rows[at] : null;

    /// <exception cref="StoryScriptException">Holds every mistake.</exception>
    public static StoryProgram Compile(string text, string file) =>
        new StoryCompiler(text, file).Run() is var (program, mistakes) && mistakes.Count == 0
            ? program
            : throw new StoryScriptException(mistakes) { Readable = program };

    public static StoryProgram Read(string file) => Compile(File.ReadAllText(file), file);

    /// <summary>Lets stories be loaded by their name.</summary>
    public static void Register(AssetLibrary library) => library.Add(new AssetLoader<StoryProgram>(x => Read(x.File), StoryProgram.FileEnding));

    private (StoryProgram, List<StoryMistake>) Run()
    {
        var nodes = new List<StoryNode>();
        while (Next is { } row)
        {
            // Only rows before the first node get here, as ReadNode reads up to the next '=='.
            if (!row.Text.StartsWith("=="))
            {
                Report(row.Number, "this stands in no node; begin one with '== Start'");
                at++;
                continue;
            }
            var node = ReadNode();
            // A second node of the same name is still read in full, so its own mistakes are found,
            // but it isn't added.
            if (nodes.Any(x => x.Name == node.Name))
                Report(row.Number, $"there is a node '{node.Name}' already", node.Name);
            else
                nodes.Add(node);
        }
        if (nodes.All(x => x.Name != StoryProgram.StartNode))
            Report(1, $"no node '{StoryProgram.StartNode}', with which a story begins{NearMiss.Hint(StoryProgram.StartNode, nodes.Select(x => x.Name))}");
        foreach (var (row, target) in jumps.Where(x => nodes.All(node => node.Name != x.Node)))
            Report(row, $"no node '{target}'{NearMiss.Hint(target, nodes.Select(x => x.Name))}", target);
        // Needs the settings and expressions of all nodes, and must run before the variables get
        // their initial values.
        InferTypes();

        // A variable starts with its declared value, or else with the zero of its inferred type.
        var variables = types.Variables.ToDictionary(x => x.Key, x => declared.GetValueOrDefault(x.Key, StoryValue.ZeroOf(x.Value.Type)));
        // Jumps and types are checked after reading, so their mistakes come out of order.
        mistakes.Sort((a, b) => a.Row.CompareTo(b.Row));
        // Edition covers the way through the story: a line with an id counts by indentation and
        // id, so rewording it changes TextEdition alone. An option counts with its whole text.
        return (new(name, nodes)
        {
            Edition = EditionOf(string.Join('\n', rows.Select(StepOnTheWay).OfType<string>())), TextEdition = textEdition, Lines = lines,
            Variables = variables, Reads = types.Reads
        }, mistakes);
    }

    /// <summary>
    /// The first four bytes of the hash, written as eight hex digits.
    /// </summary>
    private static string EditionOf(string text) => Convert.ToHexString(SHA256.HashData(Encoding.UTF8.GetBytes(text)), 0, 4);

    /// <summary>Lines, choices, conditions and jumps lead to a place; what happens on the stage doesn't, nor how a line is said.</summary>
    private static string? StepOnTheWay(StoryRow row) => row.Text[0] switch
    {
        '>' => row.Text.Contains(Call) ? Call : null,
        ':' => null,
        not '*' when StoryRow.SplitTail(row.Text).Id is { } line => $"{row.Indent} @{line}",
        _ => Setting().IsMatch(row.Text) ? null : $"{row.Indent} {row.Text}",
    };

    private StoryNode ReadNode()
    {
        var row = rows[at++];
        // In '== Cellar #dark #cold', the first word is the name and the others are tags.
        var words = row.Text[2..].Split(' ', StringSplitOptions.RemoveEmptyEntries);
        var node = words.FirstOrDefault() ?? "";
        // A missing name is empty and fails here, too.
        if (!NodeName().IsMatch(node))
            Report(row.Number, $"'{node}' can't name a node; letters, digits and _ can", node);
        foreach (var strange in words.Skip(1).Where(x => x[0] != '#'))
            Report(row.Number, $"'{strange}' is no tag; write #{strange}", strange);

        var headers = new Dictionary<string, List<string>>(StringComparer.OrdinalIgnoreCase);
        // Added before the written headers are read, so a Localization header in the file adds to
        // these tables and doesn't replace them.
        if (node == StoryProgram.StartNode)
            headers.Add(StoryEventHeaderKeys.Localization, [name, "Monsters"]);
        for (; Next is { } header && header.Text.StartsWith(':'); at++)
        {
            var parts = header.Text[1..].Trim().Split(' ', 2, StringSplitOptions.TrimEntries);
            if (parts is not [{ Length: > 0 } key, var value])
                Report(header.Number, "a header is written ': Key value'");
            else if (headers.TryGetValue(key, out var values))
                values.Add(value);
            else
                headers.Add(key, [value]);
        }

        var steps = new List<StoryStep>();
        // ReadBlock returns when a row stands further out than its block. If that row still
        // belongs to the node, a new block begins with its indentation.
        while (Next is { } next && !next.Text.StartsWith("=="))
            ReadBlock(next.Indent, steps);
        return new(node, headers, [.. words.Skip(1).Select(x => x.TrimStart('#'))], steps);
    }

    /// <summary>Reads all lines with the same indentation, and whatever belongs to them.</summary>
    private void ReadBlock(int indent, List<StoryStep> steps)
    {
        while (Next is { } row && !row.Text.StartsWith("==") && row.Indent >= indent)
        {
            // The row is reported but read all the same, so that its other mistakes show up.
            if (row.Indent > indent)
                Report(row.Number, "this stands further in than the line above, but belongs to no choice and no 'if'");
            Read(row, steps);
        }
    }

    /// <summary>
    /// Sorts a row by its beginning, and the order matters: options and conditions read their first
    /// row themselves, so they are handled before 'at' moves on. A row with an id is a text even if
    /// it starts with 'if' or 'else'.
    /// </summary>
    private void Read(StoryRow row, List<StoryStep> steps)
    {
        var text = row.Text;
        if (text.StartsWith('*'))
        {
            ReadOptions(row.Indent, steps);
            return;
        }
        if (If().Match(text) is { Success: true } condition && !row.HasId)
        {
            ReadIf(condition.Groups[1].Value, steps);
            return;
        }

        at++;
        // Comes before the other kinds, so that a likely slip is reported and not taken for a line
        // of text.
        if (StorySlips.Find(row) is { } slip)
            Report(row.Number, slip);
        else if (text.StartsWith('>'))
            ReadCommand(row, steps);
        else if (text.StartsWith("->"))
            ReadJump(row, steps);
        else if (Setting().Match(text) is { Success: true } setting)
            ReadSetting(row, setting, steps);
        else if (text.StartsWith(':'))
            Report(row.Number, "headers stand directly below a node's name");
        else if (Else().IsMatch(text) && !row.HasId)
            Report(row.Number, "there is no 'if' to which this 'else' belongs");
        else
            ReadLine(row, steps);
    }

    private void ReadCommand(StoryRow row, List<StoryStep> steps)
    {
        var text = row.Text[1..].Trim();
        // Otherwise the text becomes a template, whose expressions take part in type inference.
        if (text.Length == 0)
            Report(row.Number, "there is no command behind '>'");
        else
            steps.Add(new RunCommandStep(text, ReadTemplate(row.Number, text), row.Number));
    }

    private void ReadJump(StoryRow row, List<StoryStep> steps)
    {
        var target = row.Text[2..].Trim();
        // An empty target is kept, too, and is later reported as an unknown node.
        jumps.Add((row.Number, target));
        steps.Add(new JumpStep(target));
    }

    private void ReadSetting(StoryRow row, Match setting, List<StoryStep> steps)
    {
        var variable = setting.Groups["name"].Value;
        // Null means that the mistake is already reported, so no step is added.
        if (ReadExpression(row.Number, setting.Groups["value"].Value, StoryValueType.Unknown) is not { } value)
            return;
        settings.Add((row.Number, variable, value));
        // Only 'set' becomes a step. A declaration gives the variable its initial value before the
        // story begins; being a literal, it can be evaluated without a machine.
        if (setting.Groups["word"].Value == "set")
            steps.Add(new SetVariableStep(variable, value));
        else if (value is not LiteralExpression)
            Report(row.Number, $"a declaration needs a plain value, such as 'declare {variable} = 0'");
        else if (!declared.TryAdd(variable, value.Evaluate(null!)))
            Report(row.Number, $"{variable} is declared already", variable);
    }

    /// <summary>
    /// Lays out each branch as a conditional skip, its body and a jump to the end, with
    /// placeholders filled in once the targets are known. If the skip is step 10 and both bodies
    /// have one step, the first body is 11, its jump 12 and the 'else' body 13: step 10 then leads
    /// to 13 and step 12 to 14.
    /// </summary>
    private void ReadIf(string condition, List<StoryStep> steps)
    {
        var indent = rows[at].Indent;
        var toEnd = new List<int>();
        while (true)
        {
            // Consumes the row with 'if' or 'else if'; for the latter, 'at' still points to it
            // after 'continue'.
            var test = ReadExpression(rows[at++].Number, condition, StoryValueType.Flag);
            var skip = steps.Count;
            steps.Add(new GoToStep(0));
            ReadBody(indent, steps);
            toEnd.Add(steps.Count);
            steps.Add(new GoToStep(0));
            if (test is not null)
                steps[skip] = new GoToUnlessStep(test, steps.Count);

            // An 'else' belongs to this 'if' only with the same indentation and without an id.
            if (Next is not { } next || next.Indent != indent || next.HasId || Else().Match(next.Text) is not { Success: true } other)
                break;
            // The group is filled only for 'else if'.
            if (other.Groups[1].Success)
            {
                condition = other.Groups[1].Value;
                continue;
            }
            at++;
            ReadBody(indent, steps);
            break;
        }
        foreach (var step in toEnd)
            steps[step] = new GoToStep(steps.Count);
    }

    /// <summary>
    /// Lays out a set of choices as the question, a jump for when none can be taken, and then each
    /// body with a jump to the end. If the question is step 20 and two choices have one step each,
    /// 21 is that jump, the bodies begin at 22 and 24, and 21, 23 and 25 all lead to 26.
    /// </summary>
    private void ReadOptions(int indent, List<StoryStep> steps)
    {
        var set = steps.Count;
        steps.Add(new GoToStep(0));
        var options = new List<StoryOptionStep>();
        // Without a choice to take, the story goes on behind the bodies of all choices.
        var toEnd = new List<int> { steps.Count };
        steps.Add(new GoToStep(0));
        // Options next to each other with the same indentation form one set; any other row at this
        // level ends it.
        while (Next is { } row && row.Indent == indent && row.Text.StartsWith('*'))
        {
            at++;
            var text = row.Text[1..].Trim();
            if (StorySlips.FindInOption(text) is { } slip)
                Report(row.Number, slip);
            StoryExpression? condition = null;
            if (OptionCondition().Match(text) is { Success: true } match)
            {
                var end = EndOfBracket(text);
                // The text then keeps its bracket, and reading goes on.
                if (end < 0)
                    Report(row.Number, "the condition's bracket is not closed");
                else
                    (condition, text) = (ReadExpression(row.Number, text[match.Length..end], StoryValueType.Flag), text[(end + 1)..].Trim());
            }
            var (id, values) = AddText(row, text, null, isOption: true);
            // steps.Count is where this option's body is about to begin.
            options.Add(new(id, values, condition, steps.Count));
            ReadBody(indent, steps);
            toEnd.Add(steps.Count);
            steps.Add(new GoToStep(0));
        }
        // Takes the reserved place in front, now that the options and their targets are known.
        steps[set] = new ShowOptionsStep([.. options]);
        foreach (var step in toEnd)
            steps[step] = new GoToStep(steps.Count);
    }

    private void ReadBody(int indent, List<StoryStep> steps)
    {
        // A body may be empty: if the next row isn't further in, nothing is read. Its first row
        // sets the indentation for the rest.
        if (Next is { } first && first.Indent > indent && !first.Text.StartsWith("=="))
            ReadBlock(first.Indent, steps);
    }

    /// <summary>Who speaks gives the line a name and a voice, and is seen if an ACTOR command has given them a place. "(off)" speaks from elsewhere.</summary>
    private void ReadLine(StoryRow row, List<StoryStep> steps)
    {
        // Without a speaker, the line gets no actor, name tag or voice.
        if (Speaker().Match(row.Text) is not { Success: true } match)
        {
            var (plainId, plainValues) = AddText(row, row.Text, null, isOption: false);
            steps.Add(new RunLineStep(plainId, plainValues));
            return;
        }

        var speaker = match.Groups["name"].Value;
        if (!StorySpeakers.IsKnown(speaker))
        {
            // A known name at the beginning of the written one is the better hint; similar
            // spelling comes second, and the advice about colons last.
            var hint = StorySpeakers.Names.FirstOrDefault(x => speaker.StartsWith(x, StringComparison.OrdinalIgnoreCase)) is { } shorter
                ? $", did you mean '{shorter}'?" : NearMiss.Hint(speaker, StorySpeakers.Names);
            Report(row.Number, $"nobody is called '{speaker}'{(hint.Length > 0 ? hint : "; a colon that belongs to the text is written '\\:'")}", speaker);
        }
        var (id, values) = AddText(row, match.Groups["text"].Value, speaker, isOption: false);
        // A speaker who isn't on stage moves no actor's mouth.
        AddCommand(row, match.Groups["off"].Success ? "OVERRIDESPEAKER NONE" : $"ACTOR {speaker}", steps);
        // These commands stand before the line's own step, so that they run first.
        AddCommand(row, $"NAMETAG {StorySpeakers.NameTagOf(speaker)}", steps);
        // A made-up id depends on the row number and would change with each inserted row, so no
        // voice is tied to it.
        if (!lines[id].IsIdMissing)
            AddCommand(row, $"VOICE {VoiceOf(name, id)}", steps);
        steps.Add(new RunLineStep(id, values));
    }

    /// <summary>The file of a line's voice, without folder and ending.</summary>
    public static string VoiceOf(string story, string lineId) => $"{story}_{DialogueScriptLineProvider.TrimLinePrefix(lineId)}";

    /// <summary>
    /// The text is fixed, so it bypasses the template parser and adds nothing to the expressions.
    /// </summary>
    private static void AddCommand(StoryRow row, string text, List<StoryStep> steps) => steps.Add(new RunCommandStep(text, new([text], []), row.Number));

    /// <summary>
    /// Registers a text under its id and returns the id with the expressions whose values fill the
    /// text's places when it is shown.
    /// </summary>
    private (string Id, StoryExpression[] Values) AddText(StoryRow row, string text, string? speaker, bool isOption)
    {
        var (written, id, tags) = StoryRow.SplitTail(text);
        if (written.Length == 0)
            Report(row.Number, "there is no text");
        var isMissing = id is null;
        // A text without an id in row 12 gets '~12' behind the prefix, which no other row can
        // produce in this way.
        id = DialogueScriptConstants.LinePrefixKey + (id ?? MissingIdPrefix + row.Number);
        // Unescaped only now, after ReadLine has looked for a speaker's colon.
        var template = ReadTemplate(row.Number, written.Replace("\\:", ":"));
        if (!lines.TryAdd(id, new(template.WithPlaces, tags, speaker, isOption, row.Number, isMissing)))
            Report(row.Number,
                $"the id @{DialogueScriptLineProvider.TrimLinePrefix(id)} stands in line {lines[id].Row} already; take it away, and './run studio stories' writes a new one");
        try
        {
            // Parsed just to find mistakes; the result isn't kept.
            StoryMarkup.Parse(template.WithPlaces);
        }
        catch (FormatException e)
        {
            Report(row.Number, e);
            // The compiler goes on to look for other mistakes, without this one.
            lines[id] = lines[id] with { Text = "" };
        }
        return (id, [.. template.Values]);
    }

    /// <summary>
    /// If the text can't be parsed, it is reported and used as plain text, so callers get a
    /// template in either case.
    /// </summary>
    private StoryTemplate ReadTemplate(int row, string text)
    {
        try
        {
            var template = StoryExpressionParser.ParseTemplate(text);
            foreach (var value in template.Values)
                expressions.Add((row, value, StoryValueType.Unknown));
            return template;
        }
        catch (FormatException e)
        {
            Report(row, e);
            return new([text], []);
        }
    }

    /// <summary>
    /// Returns null after reporting an unreadable expression; 'needed' is the type that its place
    /// demands, or Unknown if any will do.
    /// </summary>
    private StoryExpression? ReadExpression(int row, string text, StoryValueType needed)
    {
        try
        {
            var expression = StoryExpressionParser.Parse(text);
            expressions.Add((row, expression, needed));
            return expression;
        }
        catch (FormatException e)
        {
            Report(row, e);
            return null;
        }
    }

    /// <summary>Repeats until nothing new is learned: a variable's first use may come before the line that shows its type.</summary>
    private void InferTypes()
    {
        // Goes ahead of the first round, so that it can already use the types that settings show.
        foreach (var (row, variable, value) in settings)
            Learn(row, variable, value);
        int known;
        do
        {
            known = CountKnown();
            foreach (var (row, expression, needed) in expressions)
            {
                // Set before each expression, so that what is reported about types names the right
                // row.
                types.Row = row;
                expression.Infer(types);
                expression.Expect(needed, types);
            }
            foreach (var (row, variable, value) in settings)
                Learn(row, variable, value);
        }
        while (CountKnown() > known);

        // For what is still open, a lone variable of the story is a mistake, while anything else
        // is treated as a text.
        foreach (var (row, expression, _) in expressions.Where(x => x.Expression.Type == StoryValueType.Unknown))
        {
            types.Row = row;
            if (expression is VariableExpression { Name: var variable } && !variable.StartsWith(DialogueVariableStorage.GlobalPrefix))
                Report(row,
                    $"nothing in this story tells whether {variable} is a number, a text or a flag; write 'declare {variable} = 0' at the start", variable);
            else
                expression.Expect(StoryValueType.Text, types);
        }

        // Declared variables count as set.
        var set = settings.Select(static x => x.Variable).ToHashSet();
        foreach (var (variable, row) in types.Reads.Where(x => !set.Contains(x.Key) && types.Variables.ContainsKey(x.Key)))
        {
            // The game sets its own variables, and other stories may have saved the rest.
            if (!variable.StartsWith(DialogueVariableStorage.GlobalPrefix) && !DialogueVariableStorage.IsVariableCustomSavePrefix(variable))
                Report(row, $"nobody sets {variable}{NearMiss.Hint(variable, set)}", variable);
        }

        int CountKnown() => types.Variables.Count + expressions.Count(x => x.Expression.Type != StoryValueType.Unknown);

        // Works in both directions: a typed value teaches the variable, and an untyped value takes
        // on the variable's type. After 'set $a = 1', the row 'set $a = $b' thus expects a number
        // of $b.
        void Learn(int row, string variable, StoryExpression value)
        {
            types.Row = row;
            types.Learn(variable, value.Type);
            if (value.Type == StoryValueType.Unknown && types.Variables.TryGetValue(variable, out var type))
                value.Expect(type.Type, types);
        }
    }

    /// <summary>
    /// A syntax mistake also brings the word it is about.
    /// </summary>
    private void Report(int row, FormatException unreadable) => Report(row, unreadable.Message, (unreadable as StorySyntaxException)?.Word);

    private void Report(int row, string message, string? word = null) => mistakes.Add(new(file, row, message.TrimEnd('.')) { Word = word });

    /// <summary>
    /// Expects an opening bracket as the first character and returns the index of the one that
    /// closes it, or -1. For '(if (1 &lt; 2)) Go', depth returns to 0 at index 11, past the inner
    /// pair.
    /// </summary>
    private static int EndOfBracket(string text)
    {
        var depth = 0;
        for (var i = 0; i < text.Length; i++)
        {
            depth += text[i] == '(' ? 1 : text[i] == ')' ? -1 : 0;
            if (depth == 0)
                return i;
        }
        return -1;
    }

    [GeneratedRegex("^[A-Za-z0-9_]+$")]
    private static partial Regex NodeName();

    [GeneratedRegex(@"^if\s+(.+)$")]
    private static partial Regex If();

    /// <summary>
    /// The group stays empty for a plain 'else'.
    /// </summary>
    [GeneratedRegex(@"^else(?:\s+if\s+(.+))?$")]
    private static partial Regex Else();

    [GeneratedRegex(@"^(?<word>set|declare)\s+(?<name>\$[A-Za-z_][A-Za-z0-9_.]*)\s*=\s*(?<value>.+)$")]
    private static partial Regex Setting();

    [GeneratedRegex(@"^\(\s*if\s")]
    private static partial Regex OptionCondition();

    /// <summary>
    /// A space must follow the colon, so '12:30' names no speaker, and neither does a name followed
    /// by '\:'.
    /// </summary>
    [GeneratedRegex(@"^(?<name>[A-Za-z0-9]+)(?<off> \(off\))?: (?<text>.*)$")]
    private static partial Regex Speaker();
}
