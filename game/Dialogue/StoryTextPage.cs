using Autofac;
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A short story with everything that its text can do: read it, choose, open the log, go back, read on.</summary>
[Gallery("StoryText", "Stories")]
public sealed class StoryTextPage : GalleryPage
{
    public override void Build(SceneObject root) => root.AddComponent<StoryTextPageGame>();
}

public sealed class StoryTextPageGame : SampleGame
{
    private const string Story = "NightPost";

    protected override void AddServices(ContainerBuilder builder)
    {
        StoryServices.AddSample(builder, Host);
        // Without it the sound doesn't advance.
        builder.RegisterType<FrameEntryPoints>().SingleInstance().AutoActivate();
    }

    protected override async Task StartAsync()
    {
        var screen = Popups.InjectableInstantiator.Builder(Host.Part<TemplateLibrary>().Get("Gallery/StoryText")).SetParent(Transform).Instantiate()!;
        await Services.Resolve<StoryEventService>().Build(Story).ConnectPlaybacks(screen).StartStoryAsync();
    }
}
