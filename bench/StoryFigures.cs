using System.Text;
using Autofac;
using Brindle;
using Nightlore.Engine;

namespace Nightlore.Bench;

/// <summary>Measures a long chapter without a screen: every line and command completes at once, and everything is recorded.</summary>
public static class StoryFigures
{
    private const int Lines = 2_000;

    public static void Run()
    {
        using var host = new Host { LogSink = _ => { } };
        ContentFolder.Use(host, ContentFolder.Find());
        var builder = new ContainerBuilder();
        SampleServices.Add(builder, new SceneObject("Game"));
        builder.RegisterType<PopupFactory>().AsSelf().AsImplementedInterfaces().SingleInstance();
        builder.RegisterType<PopupNavigation>().AsSelf().AsImplementedInterfaces().SingleInstance();
        builder.RegisterInstance(PopupViewsConfigurationAsset.Load(Path.Combine(ContentFolder.Find(), "routes")));
        StoryServices.AddSample(builder, host);
        using var container = builder.Build();

        var text = new StringBuilder("== Start\n");
        for (var i = 0; i < Lines; i++)
            text.Append($"set $Count = {i}\n> NAMETAG CharWesName\n[e=smile]Lamp {{$Count}} of {Lines} burns. @a{i}\n");
        var script = text.ToString();
        var program = StoryCompiler.Compile(script, "Long.story");
        Measure.Print($"reading a chapter of {Lines:N0} lines", () => StoryCompiler.Compile(script, "Long.story"));

        var instantiator = container.Resolve<InjectableInstantiator>();
        Measure.Print($"playing {Lines:N0} lines and as many commands", () =>
        {
            var presenter = instantiator.New<BenchPresenter>("Presenter").Instantiate()!;
            var headers = new StoryEventScriptHeaders("Long", program);
            headers.SetBoolValue(nameof(headers.EnableRecording), true);
            headers.SetBoolValue(nameof(headers.UseScriptText), true);
            presenter.InitializeHeaders(headers);
            presenter.AcquireResources(new("Long", new(), container.Resolve<StandardAssetScope>(), container.Resolve<IEngineLocalization>()));
            presenter.ConnectPlayback(new SceneObject("Reader").AddComponent<BenchReader>());
            presenter.OnPlaybacksConnected();
            presenter.StartScript();
            host.Step();
            host.Step();
        });
    }
}

public sealed class BenchPresenter : DialogueScriptPresenterBase
{
    public override Task OnBuildAsync(object storyEventBuilder) => Task.CompletedTask;
}

public sealed class BenchReader : DialoguePlaybackBase;
