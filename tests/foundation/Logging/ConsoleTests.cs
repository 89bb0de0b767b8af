/*
 * Checks how the console writes, filters and reports messages and how it finds commands. Each test
 * gets its own host and console, whose output goes into a list of lines, while CrashNotes keeps
 * the messages of reported exceptions. The two lists show that logging and crash reporting are
 * decided separately.
 */
using Brindle;
using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests.Logging;

public sealed class ConsoleTests : IDisposable
{
    private readonly Host host = new();
    private readonly List<string> lines = [];
    private readonly BConsole console;
    private readonly CrashNotes crashes = new();

    public ConsoleTests() => console = new(host, new() { Output = x => lines.Add(x.Text) }, crashes) { CrashReportingAvailable = true };

    public void Dispose() => host.Dispose();

    private sealed class CrashNotes : ICrashReporting
    {
        public List<string> Notes = [];
        public bool IsCollectionEnabled => true;
        public void RecordException(Exception exception) => Notes.Add(exception.Message);
    }

    [Fact]
    public void A_line_tells_time_tag_and_the_message_as_it_was()
    {
        // Fifteen steps of 0.1 seconds make the 1.5 in the expected lines. Braces in tag and
        // message must come through unformatted.
        for (var i = 0; i < 15; i++)
            host.Step(0.1);
        console.Log("Map{er}", "a {0} b }");
        console.LogError("Map", null);
        Log.Warning("from below");
        Assert.Equal(["[1.5000000] Map{er} | a {0} b }", "[1.5000000] Map | Null", "[1.5000000] Engine | from below"], lines);
    }

    /// <summary>
    /// Gravity rises from Log over Warning and Error to Exception. The filter names the lowest one
    /// let through, so Warning leaves three of the four.
    /// </summary>
    [Theory]
    [InlineData(LogType.Log, 4)]
    [InlineData(LogType.Warning, 3)]
    [InlineData(LogType.Error, 2)]
    [InlineData(LogType.Exception, 1)]
    public void The_filter_lets_the_graver_ones_through(LogType filter, int expected)
    {
        console.filterLogType = filter;
        console.Log("t", "log");
        console.LogWarning("t", "warning");
        console.LogError("t", "error");
        console.LogException(new("exception"));
        Assert.Equal(expected, lines.Count);
    }

    [Fact]
    public void Exceptions_are_reported_even_when_the_log_is_off()
    {
        console.logEnabled = false;
        // Nested aggregates are taken apart, so the inner exceptions are reported one by one and
        // the wrappers are not.
        console.LogException(new AggregateException(new Exception("a"), new AggregateException(new Exception("b"))));
        console.Log("nothing");
        Assert.Equal(["a", "b"], crashes.Notes);
        Assert.Empty(lines);
    }

    [Fact]
    public void Commands_answer_to_their_whole_path()
    {
        var calls = 0;
        // The empty part between the two dots is dropped, which makes the path "time.scale.half".
        // Invoking just its beginning does nothing and does not throw.
        console.AddCommand("time..scale.half", _ => calls++);
        console.InvokeCommand("time.scale");
        Assert.Equal(0, calls);
        console.InvokeCommand("time.scale.half");
        Assert.Equal(1, calls);
        Assert.Equal(["time.scale.half"], console.CommandPaths);
        Assert.Contains("commandpath has no entries", Assert.Throws<ArgumentNullException>(() => console.AddCommand("", _ => { })).Message);
    }
}
