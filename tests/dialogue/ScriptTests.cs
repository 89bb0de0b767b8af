/*
 * Compiles small scripts and checks either the mistakes that the compiler reports or what a
 * StoryRig tells when the story runs. StoryCompiler.Compile collects the mistakes of a script and
 * throws them together in one StoryScriptException, so the tests compare lists with line numbers.
 * Scripts without mistakes run on Start, and Told joined by bars stands for the whole course of
 * the story. The last tests call the parser of marks, the look ahead for commands and the
 * numbering of lines directly.
 */
using Xunit;

namespace Nightlore.Tests;

/// <summary>How scripts are read, and which mistakes in them are reported.</summary>
public sealed class ScriptTests
{
    [Fact]
    public void All_mistakes_of_a_file_are_told_at_once_with_their_lines()
    {
        // Each row but a few holds one mistake, and the compiler has to recover after each to find
        // the next. Row 11 is correct: $global.Lamp needs no declaration, while $Unknown in row 12
        // does. Of the two equal ids and the two equal nodes, the second is reported.
        var mistakes = Assert.Throws<StoryScriptException>(() => StoryCompiler.Compile("""
            Too early. @x1
            == Start
            Wse: Who am I? @x2
            Wes: Twice. @x3
            Wes: Twice. @x3
            -> Rof
            set $Cats = 3
            set $Cats = "three"
            if $Cats > "two"
                It never closes [e=smile. @x4
            * (if $global.Lamp) Ask. @x5
            { $Unknown }
            > BGM {$Cats +}
            else
            == Roof
            == Roof
            """, "stories/Arrival.story")).Mistakes;

        // The list is in the order of the rows, and the path is shortened to the file name.
        Assert.Equal(
        [
            "Arrival.story(1): this stands in no node; begin one with '== Start'",
            "Arrival.story(3): nobody is called 'Wse', did you mean 'Wes'?",
            "Arrival.story(5): the id @x3 stands in line 4 already; take it away, and './run studio stories' writes a new one",
            "Arrival.story(6): no node 'Rof', did you mean 'Roof'?",
            "Arrival.story(8): $Cats is a number since line 7, and can't become a text",
            "Arrival.story(9): a number is needed here, and \"two\" is a text",
            "Arrival.story(10): '[e=smile.' has no closing bracket; write \\[ for the bracket itself",
            "Arrival.story(12): nothing in this story tells whether $Unknown is a number, a text or a flag; write 'declare $Unknown = 0' at the start",
            "Arrival.story(13): something is missing at the end",
            "Arrival.story(14): there is no 'if' to which this 'else' belongs",
            "Arrival.story(16): there is a node 'Roof' already",
        ], mistakes.Select(x => x.ToString()));
    }

    /// <summary>Without these errors, the player would see each of the rows as a line of the story.</summary>
    [Theory]
    [InlineData("set Cups = 1", "a variable begins with $: 'set $Cups = 1'")]
    [InlineData("set $Cups += 1", "write 'set $Cups = $Cups + 1'")]
    [InlineData("endif", "take 'endif' away")]
    [InlineData("Wes:Good evening.", "a blank belongs behind the colon: 'Wes: '")]
    [InlineData("Wes [e=smile]: Hello.", "marks belong to the text: 'Wes: [e=smile]...'")]
    [InlineData("Wesley: Hello.", "nobody is called 'Wesley', did you mean 'Wes'?")]
    [InlineData("* Go up -> Start @a1", "'-> Start' belongs into a row of its own")]
    [InlineData("* ($Cups > 3) Go up.", "a condition is written '(if $x > 3)'")]
    [InlineData("{$Cups lamps", "has a bracket without its other half")]
    [InlineData("{$Caps + 1} lamps", "nobody sets $Caps, did you mean '$Cups'?")]
    public void A_slip_is_told_with_its_cure(string row, string mistake)
    {
        // The row stands third, below a declaration of $Cups, which gives the misspelt $Caps
        // something to resemble. Single makes sure that one slip isn't reported twice.
        var found = Assert.Throws<StoryScriptException>(() => StoryCompiler.Compile($"== Start\ndeclare $Cups = 1\n{row}", "Slips.story")).Mistakes;
        // One message quotes the row before it names the mistake. The quotation is cut out, so
        // that StartsWith can compare all of them alike.
        Assert.StartsWith($"Slips.story(3): {mistake}", Assert.Single(found).ToString().Replace("'{$Cups lamps' ", ""));
    }

    [Theory]
    [InlineData("plain", "One. | Two. | end", """
        One. @a1
        Two. @a2
        """)]
    [InlineData("conditions by the type that each variable has", "2 cats, 0.5 left. | Soft. | end", """
        set $Cats = max(1, 2)
        set $Name = "Emi"
        {$Cats} cats, {$Cats / 4} left. @a1
        if $Cats == 1 or $Name == "Wes"
            Wrong. @a2
        else if not $Cats > 3 and $Name + $Cats == "Emi2"
            Soft. @a3
        else
            Wrong. @a4
        """)]
    [InlineData("what was never set is what was declared", "True. | Yes. | end", """
        declare $Lit = true
        declare $Count = 0
        {$Lit}. @a1
        if $Count < 1
            Yes. @a2
        """)]
    [InlineData("jumps, comments and text that looks like something else", "> BGM Home a b | if only: it rained. | He said: no. | It is room #B | Come to me @home | Up. | end", """
        > BGM Home "a b" // the usual
        if only\: it rained. @a1
        He said: no. @a2
        It is room #B @a5
        Come to me @home
        -> Roof
        Never. @a3
        == Roof
        Up. @a4
        """)]
    [InlineData("speakers", "CharWesName: Hello. | CharEmiName: Cat? | It is quiet. | end", """
        Wes: Hello. @a1
        Emi (off): Cat? @a2
        It is quiet. @a3
        """)]
    [InlineData("choices that nobody can make don't hold up the story", "On. | end", """
        * (if false) No. @a1
        On. @a2
        """)]
    public void A_script_runs_as_it_reads(string what, string expected, string script)
    {
        using var rig = new StoryRig("== Start\n" + script).Start();
        // Assert.True carries a message of its own, so that a failure names the case.
        Assert.True(expected == string.Join(" | ", rig.Told), $"{what}: {string.Join(" | ", rig.Told)}");
    }

    [Fact]
    public void Choices_stay_in_their_places_and_lead_where_they_say()
    {
        // The rig shows an open choice in square brackets and a closed one in round ones. The
        // closed one keeps its index, so "No." is 2 and not 1.
        const string Script = """
            == Start
            * Yes. @a1
                Good. @a2
                * Really? @a3
                    Really. @a4
            * (if false) Perhaps. @a5
            * No. @a6
                -> End
            After. @a7
            == End
            Bye. @a8
            """;
        using var rig = new StoryRig(Script).Start();
        rig.Reader.Choose!(0);
        rig.Reader.Choose!(0);
        // After a choice, nested or not, the story goes on with "After." A node ends where the
        // next begins, so "Bye." isn't told without a jump.
        Assert.Equal(["[Yes.] (Perhaps.) [No.]", "Good.", "[Really?]", "Really.", "After.", "end"], rig.Told);

        using var other = new StoryRig(Script).Start();
        // Choosing the closed option changes nothing, and the choice stays open for the next
        // attempt.
        other.Reader.Choose!(1);
        Assert.Single(other.Told);
        other.Reader.Choose!(2);
        Assert.Equal(["[Yes.] (Perhaps.) [No.]", "Bye.", "end"], other.Told);
    }

    [Theory]
    [InlineData("[e=smile]Hi [hide]you[/hide]_ Well.", "Hi you. Well.", "e@0+0 smile|hide@3+3 ", "6")]
    [InlineData("<b>Bold</b> \\[sic]", "<b>Bold</b> [sic]", "", "")]
    [InlineData("Dear \uE000, {0}!", "Dear a_b &lt;i>[x]{0}, [e=sad]&lt;b>!", "", "")]
    [InlineData("[image=cat color=red]Meow", "Meow", "image@0+0 cat", "")]
    public void Marks_are_read_and_names_change_nothing(string text, string shown, string attributes, string quietStops)
    {
        var parsed = StoryMarkup.Parse(text, ["[e=sad]<b>"], "a_b <i>[x]{0}");
        Assert.Equal(shown, parsed.Text);
        // An attribute is written as name@start+length and its value. In "Hi you." the hidden word
        // starts at 3 and has 3 characters; e has no closing mark and gets length 0.
        Assert.Equal(attributes, string.Join('|', parsed.Attributes.Select(x => $"{x.Name}@{x.Position}+{x.Length} {x.Find(x.Name)}")));
        // The underscore became the full stop at position 6.
        Assert.Equal(quietStops, string.Join(' ', parsed.QuietStops));
    }

    [Fact]
    public void What_the_next_lines_show_is_known_beyond_a_jump()
    {
        var program = StoryCompiler.Compile("""
            == Start
            > BACKGROUND Hall
            One. @a1
            > BACKGROUND Roof
            -> Later
            == Later
            > BACKGROUND Cellar
            Two. @a2
            > BACKGROUND Attic
            Three. @a3
            > BACKGROUND Well
            -> Later
            """, "Ahead.story");
        // The last number tells how many lines the search passes before it stops at the next one.
        // Here it passes One and Two, follows the jump, and ends before Three.
        Assert.Equal(["Hall", "Roof", "Cellar", "Attic"], program.CommandsFrom("Start", 0, 2).Select(static x => x.Split(' ')[1]));
        // Step 2 of Later, counted from 0 over commands and lines, is Attic. The search passes
        // Three, takes Well, jumps back to the top for Cellar and stops at Two, so a circle of
        // jumps doesn't trap it.
        Assert.Equal(["Attic", "Well", "Cellar"], program.CommandsFrom("Later", 2, 1).Select(static x => x.Split(' ')[1]));
    }

    [Fact]
    public void New_lines_get_ids_and_old_ones_keep_theirs()
    {
        // New ids continue from la07, the one in use. They go behind a #tag but before a comment,
        // which would otherwise swallow them.
        var (text, added) = StoryIds.Complete("== Start\nOne. @la07\nTwo. // later\n* Three #loud\n", "Late.story");
        Assert.Equal(2, added);
        Assert.Equal("== Start\nOne. @la07\nTwo. @la08 // later\n* Three #loud @la09\n", text);
        // A second run adds nothing and leaves the text as it is.
        Assert.Equal((text, 0), StoryIds.Complete(text, "Late.story"));
    }
}
