using Autofac;
using Nightlore.Engine;

namespace Brindle;

/// <summary>Shows a note in the selected language, with every kind of value that a text can contain, and a greeting in the font of each language.</summary>
[Gallery("Languages", "Foundation")]
public sealed class LanguagesPage : GalleryPage
{
    public override void Build(SceneObject root)
    {
        var host = root.Host;
        var builder = new ContainerBuilder();
        builder.RegisterInstance(host.Part<GameMessenger>().Messenger).ExternallyOwned();
        builder.RegisterInstance<ILogger>(new BConsole(host, new()) { filterLogType = LogType.Error });
        builder.RegisterType<AppSystemService>().AsImplementedInterfaces().SingleInstance();
        builder.RegisterType<LocalizationService>().AsSelf().AsImplementedInterfaces().SingleInstance();
        builder.RegisterType<AssetCatalogService>().AsImplementedInterfaces().SingleInstance();
        builder.RegisterType<TextService>().AsSelf().AsImplementedInterfaces().SingleInstance();
        var container = builder.Build();
        container.Resolve<LocalizationService>().InitializeOnEntryAsync(default)!.Forget();
        container.Resolve<TextService>().InitializeOnEntryAsync(default).Forget();

        var page = new Injector(container).Instantiate(host.Part<TemplateLibrary>().Get("Gallery/Languages"), root.Transform);
        page.GetComponent<LanguagesPageView>()!.Closed += container.Dispose;
    }
}

public sealed class LanguagesPageView : Component
{
    private const int FirstLamps = 1;
    private const int StepsPerLamp = 12_345;

    [Authored] private LocalizeTextEvent lamps = null!;
    [Authored] private LocalizeTextEvent steps = null!;
    [Authored] private LocalizeTextEvent date = null!;
    [Authored] private Label[] greetings = [];

    private int count = FirstLamps;

    public event Action? Closed;

    [Wired]
    public void Light() => Show(count + 1);

    protected override void OnCreated()
    {
        lamps.SetArg("name", new LocalizedString("Monsters", "CharWesName"), dontRefresh: true);
        lamps.SetArg("place", new LocalizedString("Gallery", "Place"), dontRefresh: true);
        date.StringReference.Set("date", new Variable<DateTime>(new(2026, 10, 31)));
        Show(FirstLamps);

        var texts = Host.Part<StringTables>();
        foreach (var (label, locale) in greetings.Zip(texts.Locales))
        {
            label.Language = locale.Code;
            label.Text = texts.Get("Gallery", "Greeting", locale: locale);
        }
    }

    protected override void OnDestroyed() => Closed?.Invoke();

    private void Show(int lampCount)
    {
        count = lampCount;
        lamps.SetArg("count", count);
        steps.SetArg("steps", count * StepsPerLamp);
    }
}
