/*
 * Checks that VideoLoader shows a film on a RawImage, reports its end to listeners and shares
 * audio scopes and sources with the audio manager. The constructor writes a short film into a
 * temporary folder, registers audio and routines in a container and builds the loader from a
 * template. Loading happens on another thread, so cases wait for the texture or the end before
 * they let game time pass with Step and Run.
 */
using Autofac;
using Brindle;
using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests.Video;

public sealed class VideoLoaderTests : IDisposable
{
    private readonly Host host = new();
    private readonly DirectoryInfo folder = Directory.CreateTempSubdirectory();
    private readonly IContainer container;
    private readonly IAudioManager manager;
    private readonly VideoLoader loader;
    private readonly RawImage image;
    private readonly List<string> log = [];
    private int ends;

    public VideoLoaderTests()
    {
        host.Part<GameScreen>().PixelsPerUnit = 0.05f;
        WriteFilm("Summon");
        host.Part<AssetLibrary>().AddFolder(folder.FullName);

        var builder = new ContainerBuilder();
        builder.RegisterAudioManager(host.Part<Mixer>(), new SceneObject("Ear").AddComponent<AudioListener>());
        builder.RegisterInstance<IRoutineFactory>(new RoutineFactory(new SceneObject("Scope")));
        builder.RegisterInstance<ILogger>(new BConsole(host, new() { Output = x => log.Add(x.Text) }));
        builder.RegisterType<FrameEntryPoints>();
        container = builder.Build();
        // The result is not needed: creating the entry points is what gets the services called in
        // each frame, and the container disposes them.
        container.Resolve<FrameEntryPoints>();
        manager = container.Resolve<IAudioManager>();

        TypeRegistry.Add(typeof(VideoLoader).Assembly);
        // The object begins inactive so that the injector can fill the loader before SetActive
        // wakes it. Clip 0 is the film written above, and clip 1 names a file that does not exist.
        var item = ObjectCopier.Copy(host.Part<TemplateLibrary>().Parse("""
            <object name="Summoning" active="false">
              <VideoLoader clipNames="Summon, Missing" startColors="#FF0000" player="@here" renderToTexture="@here"/>
              <object id="here" name="Screen"><VideoPlayer/><RawImage/></object>
            </object>
            """), null);
        new Injector(container).InjectTree(item);
        item.SetActive(true);
        loader = item.GetComponent<VideoLoader>()!;
        image = item.Transform.Find("Screen")!.GetComponent<RawImage>()!;
        loader.RegisterListener(_ => ends++);
        host.Step();
    }

    public void Dispose()
    {
        container.Dispose();
        host.Dispose();
        // The folder goes last, after the host that reads from it.
        folder.Delete(recursive: true);
    }

    /// <summary>Half a second of five pictures.</summary>
    private void WriteFilm(string name)
    {
        // Each picture has 8 by 16 pixels of four bytes, all of one value: 50, 100 and so on up to
        // 250, which still fits a byte.
        var pictures = Enumerable.Range(1, 5).Select(x => Texture.FromPixels(8, 16, Enumerable.Repeat((byte)(x * 50), 8 * 16 * 4).ToArray())).ToArray();
        File.WriteAllBytes(Path.Combine(folder.FullName, name + ".webp"), VideoClip.Encode(pictures, 0.1));
    }

    /// <summary>The loader reads on another thread, for which no game time passes.</summary>
    private void WaitFor(Func<bool> condition) => host.Until(condition, 0);

    [Fact]
    public void A_film_is_shown_once_it_runs_and_the_next_one_needs_a_stop()
    {
        // The start colour from the template is in place while the image is still hidden; it turns
        // white when the film runs.
        Assert.Equal((false, new Color(1, 0, 0)), (image.Enabled, image.Color));
        loader.Play(0, isLooping: false, forceCreateNewTexture: false);
        var texture = WaitForTexture();
        Assert.Equal((1, 9999), (manager.ActiveScopesCount, manager.GetTopScope()!.Priority));
        host.Step(0.1);
        host.Step(0.1);
        Assert.Equal((true, Color.White), (image.Enabled, image.Color));
        // Longer than the half second of the film, so its end is reported once.
        host.Run(0.6);
        Assert.Equal(1, ends);

        // A Play without a Stop in between is ignored, even when it asks for looping and a new
        // texture: the count stays at 1 and the texture is the same.
        loader.Play(0, isLooping: true, forceCreateNewTexture: true);
        host.Run(1);
        Assert.Equal((1, texture), (ends, image.Texture));

        loader.Stop(hideRenderTexture: true, stopAudioScope: true);
        Assert.Equal((false, 0), (image.Enabled, manager.ActiveScopesCount));
        loader.Play(0, isLooping: true, forceCreateNewTexture: true);
        Assert.NotSame(texture, WaitForTexture());
        // The replaced texture has been disposed, so using it throws.
        Assert.Throws<ObjectDisposedException>(() => ((RenderTexture)texture!).Create());
        // A looping film reports an end in each round: 1.2 seconds pass the marks at 0.5 and 1.0,
        // which makes 1 + 2 = 3.
        host.Run(1.2);
        Assert.Equal(3, ends);
    }

    [Fact]
    public void Whoever_waits_for_a_film_that_is_missing_hears_its_end()
    {
        loader.Play(1, isLooping: false, forceCreateNewTexture: false);
        // A film that cannot be loaded still calls the listeners, so whoever waits for its end is
        // not left hanging.
        WaitFor(() => ends == 1);
        Assert.Contains(log, x => x.Contains("Failed to load the asset Missing."));
        loader.PlaySFX(new("Bang", 1, Mixer.SampleRate, new float[4800]), loopForever: false);
        Assert.NotNull(manager.GetTopScope()!.FindAudioUnit(AudioChannelType.SFX));
        // Destroying the object without a Stop must close its audio scope as well.
        loader.SceneObject.DestroyNow();
        host.Step();
        Assert.Equal(0, manager.ActiveScopesCount);
    }

    [Fact]
    public void A_source_that_the_film_had_to_give_up_belongs_to_the_next_sound()
    {
        loader.Play(0, isLooping: true, forceCreateNewTexture: false);
        WaitForTexture();
        var music = new AudioClip("Music", 1, Mixer.SampleRate, new float[480000]);
        loader.PlayAudio(music, loopForever: true, AudioChannelType.BGM, fadeOutTime: 0);
        host.Step();
        host.Step();

        // This sound plays in the loader's own scope after the music has been put on. Stopping the
        // loader while the scope stays open must neither end nor mute it.
        var next = manager.PlayAudioClip(music, AudioChannelType.SFX, default, manager.GetTopScope())!;
        loader.Stop(hideRenderTexture: false, stopAudioScope: false);
        Assert.Equal((true, false), (next.IsPlaying, next.Mute));
    }

    /// <summary>
    /// Returns at once when a texture is already set, so a case that wants a new one needs the
    /// former taken off the image first.
    /// </summary>
    private Texture? WaitForTexture()
    {
        WaitFor(() => image.Texture is not null);
        return image.Texture;
    }
}
