/*
 * Checks how a figure player chains, interrupts, slows and layers moves, and how mistakes in move
 * files are told. The constructor loads moves and a skeleton from the content folder, so the tests
 * depend on the real moves there and take their lengths from them where they can. Playback
 * advances through player.Update, mostly called by Run; the host is stepped only to finish
 * loading.
 */
using System.Numerics;
using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests;

public sealed class FigurePlayerTests : IDisposable
{
    private readonly Host host = new();
    private readonly FigurePlayer player;

    public FigurePlayerTests()
    {
        ContentFolder.Use(host, ContentFolder.Find());
        player = new() { Moves = Load<FigureMoves>("FigureMoves"), Skeleton = Load<Skeleton>("SmallCharWesAcademy") };
    }

    public void Dispose() => host.Dispose();

    private T Load<T>(string address) where T : class
    {
        var handle = host.Part<AssetLibrary>().Load<T>(address);
        // There is no time limit: a handle that is never done keeps the test here.
        while (!handle.IsDone)
            host.Step();
        return handle.Result!;
    }

    /// <summary>
    /// Plays in steps of 0.01 seconds and returns the name of the move then current, or an empty
    /// string if there is none. The count is rounded because a product such as 0.07 * 100 lies
    /// slightly above 7 and would otherwise give an eighth step.
    /// </summary>
    private string Run(double seconds)
    {
        for (var i = 0; i < Math.Round(seconds * 100); i++)
            player.Update(0.01f);
        return player.Current.Move?.Name ?? "";
    }

    [Fact]
    public void A_chain_is_played_in_turn_and_each_end_is_told()
    {
        var told = new List<string>();
        // All three moves are queued before the loop attaches the first handler. No end is missed,
        // since nothing advances until Run.
        foreach (var (name, play) in new[] { ("Strike", player.Play("Strike")), ("Hurt", player.Queue("Hurt", delay: 0.5f)),
            ("Idle", player.Queue("Idle", loops: true)) })
        {
            play.Ended += () => told.Add(name);
        }
        float strike = player.Moves!.Find("Strike")!.Length, hurt = player.Moves.Find("Hurt")!.Length, idle = player.Moves.Find("Idle")!.Length;

        // Hurt waits 0.5 seconds after Strike ends, so 0.4 seconds past the end Strike is still
        // current. The next 0.2 seconds lead 0.1 seconds into Hurt.
        Assert.Equal("Strike", Run(strike + 0.4));
        Assert.Equal("Hurt", Run(0.2));
        // Starting 0.1 seconds into Hurt, this ends 0.1 seconds into the third round of Idle. Two
        // rounds are complete, and a loop tells the end of each, so Idle is told twice.
        Assert.Equal("Idle", Run(hurt + 2 * idle));
        Assert.Equal(["Strike", "Hurt", "Idle", "Idle"], told);

        // A move queued behind a loop begins when the loop's current round ends.
        player.Queue("Walk");
        Assert.Equal("Idle", Run(idle * 0.5));
        Assert.Equal("Walk", Run(idle * 0.5));
    }

    [Fact]
    public void Whoever_is_interrupted_is_over_but_did_not_end()
    {
        var ended = false;
        var strike = player.Play("Strike");
        strike.Ended += () => ended = true;
        Run(0.1);
        player.Play("Hurt");
        Assert.Equal((true, false), (strike.IsComplete, ended));
        // An unknown name gives a play that is already complete and leaves the current move alone,
        // as the next check of Hurt shows.
        Assert.True(player.Play("Nonsense").IsComplete);
        Assert.Equal("Hurt", Run(0.1));
    }

    [Fact]
    public void Speed_holds_the_whole_figure_or_a_single_move()
    {
        var wave = player.Play("Wave");
        Run(0.5);
        var raised = player.Bounds;
        player.Speed = 0;
        Run(5);
        // Fifty steps of 0.01 do not add up to exactly 0.5 in floating point, so the time is
        // rounded before it is compared.
        Assert.Equal((0.5f, raised), (MathF.Round((float)wave.Time, 3), player.Bounds));

        (player.Speed, wave.Speed) = (1, 0);
        player.Queue("Hurt");
        Assert.Equal("Wave", Run(5));
        wave.Speed = 4;
        Assert.Equal("Hurt", Run(0.5));
    }

    [Fact]
    public void After_a_week_all_breathe_and_move_as_on_the_first_day()
    {
        const float Week = 604_800;
        var (idle, pose) = (player.Play("Idle", loops: true), new ActorPose(new(1)) { Actor = Load<Actor>("ActorCharWesAcademy") });
        player.Update(Week);
        pose.Update(Week);
        Run(1);
        // Near 604,800 neighbouring floats lie 0.0625 apart, so steps of 0.01 added to a float
        // would be rounded away. The extra second arrives only if the time is kept more finely.
        Assert.Equal(Week + 1, idle.Time, 0.01);

        var breaths = new HashSet<float>();
        for (var i = 0; i < 60; i++)
        {
            pose.Update(1 / 60f);
            breaths.Add(pose.Find("Breath")!.Shown);
        }
        // Sixty updates cover one second. Eight or nine distinct values mean that the shown breath
        // changes about eight times a second, neither frozen by the large time nor new in every
        // update.
        Assert.InRange(breaths.Count, 8, 9);
    }

    [Fact]
    public void A_higher_track_covers_the_parts_that_its_move_knows_by_its_weight()
    {
        player.Play("Idle", loops: true);
        Run(0.8);
        var calm = player.Bounds;
        var wave = player.Play("Wave", track: 1);
        player.Speed = 0;
        wave.Time = 0.6f;
        // An update of zero length applies the time set by hand without moving on. Idle is held at
        // the same moment, so any change in the bounds comes from Wave.
        player.Update(0);
        var waving = player.Bounds;
        Assert.True(Vector2.Distance(waving.Size, calm.Size) > 10, $"{calm} and {waving}");
        Assert.Equal("Idle", player.Current.Move!.Name);

        wave.Weight = 0;
        player.Update(0);
        Assert.True(Vector2.Distance(player.Bounds.Size, calm.Size) < 1);
    }

    [Theory]
    [InlineData("""{"Poses": {"Crouch": {"Torso": "10"}}, "Duck": {"Poses": {"At": "0:Crouhc"}}}""", "no pose 'Crouhc', did you mean 'Crouch'")]
    [InlineData("""{"Poses": {"Crouch": {"Torso": "10"}}, "Duck": {"Poses": {"At": "0:Rest OutSin 1:Crouch"}}}""", "did you mean 'OutSine'")]
    [InlineData("""{"Duck": {"Torso": {"Trun": "0:1"}}}""", "did you mean 'Turn'")]
    [InlineData("""{"Ways": {"Ada": {"Duck": "Dukc 2"}}, "Duck": {"Torso": {"Turn": "0:1"}}}""", "no move 'Dukc', did you mean 'Duck'")]
    public void Mistakes_in_moves_are_named_with_their_file(string text, string told)
    {
        var file = Path.GetTempFileName();
        File.WriteAllText(file, text);
        var mistake = Assert.Throws<FormatException>(() => FigureMoves.Read(new("Moves", typeof(FigureMoves), file, "")));
        File.Delete(file);
        Assert.Contains(file, mistake.Message);
        Assert.Contains(told, mistake.Message);
    }
}
