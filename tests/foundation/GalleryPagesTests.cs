/*
 * Opens pages of the gallery by name and uses them as a player would, by clicking named objects
 * and letting time run. Apart from the mixer and the log sink, results are read from what the page
 * itself shows. Each test registers the assembly of SoundPage before opening its page. Some also
 * save a picture in the middle of an effect, which no assertion examines.
 */
using Brindle;
using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests;

public sealed class GalleryPagesTests
{
    [Fact]
    public void The_upper_screens_music_takes_over_and_the_volume_sliders_reach_the_mixer()
    {
        TypeRegistry.Add(typeof(SoundPage).Assembly);
        using var scene = GalleryScene.Open("Sound");
        scene.Run(1);
        Assert.Equal("Screen 1", scene.Text("Heard"));
        scene.Click("Open");
        scene.Run(0.3);
        // After 0.3 seconds both pieces are still heard, and after 0.8 the upper one alone. On the
        // way back 0.3 seconds are enough.
        Assert.Equal("Screen 1  +  Screen 2", scene.Text("Heard"));
        scene.Run(0.5);
        Assert.Equal("Screen 2", scene.Text("Heard"));
        scene.SavePicture("sound");
        scene.Click("Close");
        scene.Run(0.3);
        Assert.Equal("Screen 1", scene.Text("Heard"));

        scene.Click("Music");
        Assert.True(scene.Host.Part<Mixer>().TryGetFloat("VolumeBGM", out var decibels));
        // Half the amplitude is 20 * log10(0.5), about -6.02 decibels, which the tolerance of 0.1
        // allows.
        Assert.Equal(-6, decibels, 0.1f);
    }

    [Fact]
    public void A_whole_figure_fades_while_the_parts_shine_through()
    {
        TypeRegistry.Add(typeof(SoundPage).Assembly);
        using var scene = GalleryScene.Open("Fades");
        scene.Click("FadeOut");
        scene.Run(0.75);
        scene.SavePicture("fades");
        scene.Run(1);
        Assert.False(scene.Has("Whole"));
        scene.Click("FadeIn");
        scene.Run(2);
        // The fades move the object to a stage's layer, so this shows that its own layer came
        // back.
        Assert.Equal(Layers.Default, scene.Object("Whole").Layer);
    }

    [Fact]
    public void Eight_lamps_have_their_stage_and_the_ninth_is_refused()
    {
        TypeRegistry.Add(typeof(SoundPage).Assembly);
        using var scene = GalleryScene.Open("Stages");
        // The ninth click finds no stage left, and the page has to say so.
        for (var i = 0; i < 9; i++)
            scene.Click("Add");
        Assert.Equal("All eight stages are in use.", scene.Text("Told"));
        scene.Run(0.4);
        scene.SavePicture("stages");
        scene.Click("Remove");
        Assert.Equal("7 of 8", scene.Text("Told"));
        // Names count from 0, so Stage7 is the eighth image. It must go dark when its stage is
        // removed.
        Assert.False(scene.Find<RawImage>("Stage7").Enabled);
    }

    [Fact]
    public void A_film_goes_round_until_the_next_one_may_follow()
    {
        TypeRegistry.Add(typeof(SoundPage).Assembly);
        using var scene = GalleryScene.Open("Films");
        scene.Run(2.2);
        Assert.Equal("Round 2", scene.Text("Told"));
        scene.Click("Open");
        scene.Run(1.3);
        scene.SavePicture("films");
        Assert.Equal("Opening", scene.Text("Told"));
        scene.Run(1);
        Assert.Equal("The end", scene.Text("Told"));
    }

    /// <summary>Needed because mistakes in templates are reported in the game's log.</summary>
    [Fact]
    public void The_consoles_page_gives_the_games_log_back()
    {
        TypeRegistry.Add(typeof(SoundPage).Assembly);
        using var scene = GalleryScene.Open("Sound");
        // The sink is remembered before the console page opens, because that page puts its own in
        // its place.
        var (pages, log) = (scene.Host.Part<GalleryPages>(), scene.Host.LogSink);
        pages.Open("Console");
        Assert.NotEqual(log, scene.Host.LogSink);
        pages.Open("Sound");
        Assert.Equal(log, scene.Host.LogSink);
    }
}
