using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests.Motion;

public sealed class TimelineTests : IDisposable
{
    private readonly Host host = new();
    private readonly List<string> complaints = [];

    public TimelineTests() => host.LogSink = x => complaints.Add(x.ToString());

    public void Dispose() => host.Dispose();

    private const string Film = """
        <object id="root" name="Film"><TimelineEar/>
          <object id="box" name="Box"><CanvasGroup/></object> <object id="page" name="Page" active="false"/>
          <TimelineDirector><timeline duration="10">
            <markers> <SignalMarker at="0" signal="begin"/> <SignalMarker at="6" signal="late"/> <SignalMarker at="2" signal="early" name="own"/> </markers>
            <tracks>
              <ControlTrack name="Pages"><clips><page start="1" end="4" source="@page"/></clips></ControlTrack>
              <MotionTrack bound="@box"><clips>
                <clip start="1" property="CanvasGroup.Alpha" at="0:0.2 1:0.8"/>
                <clip start="5" property="CanvasGroup.Alpha" at="0:0 1:1"/>
              </clips></MotionTrack>
            </tracks>
          </timeline></TimelineDirector>
        </object>
        """;

    private (TimelineDirector Director, TimelineEar Ear, SceneObject Root) Play(string template = Film)
    {
        var root = ObjectCopier.Copy(host.Part<TemplateLibrary>().Parse(template), null);
        return (root.GetComponent<TimelineDirector>()!, root.GetComponent<TimelineEar>()!, root);
    }

    [Fact]
    public void It_plays_tells_its_markers_and_holds_its_last_picture()
    {
        var (director, ear, root) = Play();
        host.Run(2.5);
        Assert.Equal(["begin", "early own"], ear.Heard);
        Assert.True(root.Transform.Find("Page")!.SceneObject.ActiveSelf);
        host.Run(9);
        Assert.Equal(["begin", "early own", "late"], ear.Heard);
        Assert.Equal((10, true), (director.Time, director.IsDone));
        Assert.False(root.Transform.Find("Page")!.SceneObject.ActiveSelf);
        Assert.Empty(complaints);
    }

    [Fact]
    public void A_timeline_that_fails_holds_up_no_other()
    {
        Play("<object><TimelineDirector><timeline><tracks><BrokenTrack><clips><clip start='0'/></clips></BrokenTrack></tracks></timeline></TimelineDirector></object>");
        var (_, ear, _) = Play();
        host.Run(2.5);
        Assert.Equal(["begin", "early own"], ear.Heard);
        Assert.Contains(complaints, static x => x.Contains("no length"));
    }

    [Theory]
    [InlineData(0, 0.2f)]
    [InlineData(1.5, 0.5f)]
    [InlineData(4, 0.8f)]
    [InlineData(5.25, 0.25f)]
    [InlineData(10, 1)]
    public void A_jump_shows_its_time_though_nothing_plays_and_tells_no_marker(double time, float alpha)
    {
        var (director, ear, root) = Play();
        director.Speed = 0;
        director.Time = 9;
        host.Step();
        director.Time = time;
        host.Step();
        Assert.Equal(alpha, root.GetComponentInChildren<CanvasGroup>()!.Alpha, 0.001f);
        Assert.Equal(time is >= 1 and < 4, root.Transform.Find("Page")!.SceneObject.ActiveSelf);
        Assert.Empty(ear.Heard);
    }

    [Fact]
    public void Time_that_a_listener_sets_counts_from_the_next_look()
    {
        var (director, ear, _) = Play();
        ear.Hearing = marker => { if (marker == "early own") director.Time = 5.5; };
        host.Run(2.05);
        Assert.Equal(5.5, director.Time, 0.1);
        host.Run(1);
        Assert.Equal(["begin", "early own", "late"], ear.Heard);
    }

    [Fact]
    public void A_timeline_within_a_timeline_keeps_step_with_it_and_so_does_its_sound()
    {
        using var folder = new SoundFolder(host, "Bell", seconds: 3);
        var root = ObjectCopier.Copy(host.Part<TemplateLibrary>().Parse("""
            <object name="Film">
              <object id="inner" name="Inner" active="false"><AudioSource id="bell"/> <object id="box" name="Box"><CanvasGroup/></object>
                <TimelineDirector><timeline duration="4"><tracks>
                  <MotionTrack bound="@box"><clips><clip start="0" property="CanvasGroup.Alpha" at="0:0 4:1"/></clips></MotionTrack>
                  <AudioTrack bound="@inner"><clips><clip start="1" sound="Bell"/></clips></AudioTrack>
                </tracks></timeline></TimelineDirector>
              </object>
              <TimelineDirector><timeline duration="10"><tracks>
                <ControlTrack><clips><clip start="2" end="6" source="@inner"/></clips></ControlTrack>
              </tracks></timeline></TimelineDirector>
            </object>
            """), null);
        var (director, inner) = (root.GetComponent<TimelineDirector>()!, root.Transform.Find("Inner")!.SceneObject);
        var (box, bell) = (inner.Transform.Find("Box")!.SceneObject.GetComponent<CanvasGroup>()!, inner.GetComponent<AudioSource>()!);
        host.Run(2.5);
        Assert.Equal((true, false), (inner.ActiveSelf, bell.IsPlaying));
        host.Run(1.5);
        Assert.Equal(0.5f, box.Alpha, 0.02f);
        Assert.Equal(1, bell.Time, 0.05);

        director.Time = 5.5;
        host.Step();
        Assert.Equal(2.5, bell.Time, 0.05);
        director.Speed = 0;
        host.Run(0.1);
        Assert.False(bell.IsPlaying);
        Assert.Equal(0.87f, box.Alpha, 0.02f);
        director.Speed = 1;
        host.Run(1);
        Assert.False(inner.ActiveSelf);
        Assert.Empty(complaints);
    }

    [Fact]
    public void Mistakes_are_told_with_their_line()
    {
        var mistake = Assert.Throws<TemplateException>(() => Play("""
            <object name="Film"><TimelineDirector><timeline><tracks>
              <MotoinTrack/>
              <ControlTrack><clips>
                <page strat="1"/>
              </clips></ControlTrack>
            </tracks></timeline></TimelineDirector></object>
            """)).Message;
        Assert.Contains("did you mean 'MotionTrack'", mistake);

        mistake = Assert.Throws<TemplateException>(() => Play("""
            <object name="Film"><TimelineDirector><timeline><tracks>
              <ControlTrack><clips>
                <page strat="1"/>
              </clips></ControlTrack>
            </tracks></timeline></TimelineDirector></object>
            """)).Message;
        Assert.Contains("(3,", mistake);
        Assert.Contains("did you mean 'start'", mistake);
    }
}

public sealed class TimelineEar : Component, ITimelineReceiver
{
    public List<string> Heard { get; } = [];
    public Action<string>? Hearing { get; set; }

    public void OnNotify(TimelineDirector origin, TimelineMarker marker)
    {
        var heard = $"{((SignalMarker)marker).Signal} {marker.Name}".Trim();
        Heard.Add(heard);
        Hearing?.Invoke(heard);
    }
}

/// <summary>One quiet sound among the host's assets.</summary>
internal sealed class SoundFolder : IDisposable
{
    private readonly DirectoryInfo folder = Directory.CreateTempSubdirectory("sounds");

    public SoundFolder(Host host, string name, int seconds)
    {
        const int rate = 8000;
        var bytes = new byte[44 + seconds * rate * 2];
        using var writer = new BinaryWriter(new MemoryStream(bytes));
        writer.Write("RIFF"u8);
        writer.Write(bytes.Length - 8);
        writer.Write("WAVEfmt "u8);
        writer.Write(16);
        writer.Write((short)1);
        writer.Write((short)1);
        writer.Write(rate);
        writer.Write(rate * 2);
        writer.Write((short)2);
        writer.Write((short)16);
        writer.Write("data"u8);
        writer.Write(bytes.Length - 44);
        File.WriteAllBytes(Path.Combine(folder.FullName, $"{name}.wav"), bytes);
        host.Part<AssetLibrary>().AddFolder(folder.FullName);
    }

    public void Dispose() => folder.Delete(recursive: true);
}

public sealed class BrokenTrack : TimelineTrack<BrokenClip>;

public sealed class BrokenClip : TimelineClip
{
    protected override double? NaturalLength => throw new InvalidOperationException("no length");
}
