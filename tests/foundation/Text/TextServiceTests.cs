/*
 * Checks which fonts TextService puts into the fallback chain of the FontLibrary as the language
 * changes, and when it destroys them. The constructor selects English and wires the services
 * through Autofac; a case then adds font settings to the metadata of a locale, calls Start and
 * moves between languages with Switch. Settings go in before Start, as the service reads them from
 * there on. Errors logged on the way are gathered and checked in Dispose.
 */
using Autofac;
using Brindle;
using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests.Text;

public sealed class TextServiceTests : IDisposable
{
    private readonly Host host = new();
    private readonly FontLibrary fonts;
    private readonly LocalizationService languages;
    private readonly TextService service;
    private readonly List<string> errors = [];

    public TextServiceTests()
    {
        host.Part<AssetLibrary>().AddFolder(ContentFolder.Find());
        fonts = host.Part<FontLibrary>();
        host.Part<StringTables>().SelectedLocale = Locale("en");

        var builder = new ContainerBuilder();
        // The filter lets errors through, so an entry in the list means that something went wrong.
        builder.RegisterInstance<ILogger>(new BConsole(host, new() { Output = x => errors.Add(x.Text) }) { filterLogType = LogType.Error });
        builder.RegisterType<AppSystemService>().AsImplementedInterfaces().SingleInstance();
        builder.RegisterType<LocalizationService>().AsSelf().AsImplementedInterfaces().SingleInstance();
        builder.RegisterType<AssetCatalogService>().AsSelf().AsImplementedInterfaces().SingleInstance();
        builder.RegisterType<TextService>().SingleInstance();
        var container = builder.Build();
        languages = container.Resolve<LocalizationService>();
        // The language service is initialized before the text service is resolved, and its task is
        // not awaited.
        languages.InitializeOnEntryAsync(default);
        service = container.Resolve<TextService>();
    }

    /// <summary>
    /// Builds a new array on each access, so a kept value remains a snapshot while the library
    /// changes.
    /// </summary>
    private string[] Chain => [.. fonts.Fallbacks.Select(x => x.Name)];

    /// <summary>
    /// xUnit calls this after each case, so an error logged anywhere, even while the host shuts
    /// down, fails that case.
    /// </summary>
    public void Dispose()
    {
        host.Dispose();
        Assert.Empty(errors);
    }

    private Locale Locale(string code) => host.Part<StringTables>().FindLocale(code)!;

    /// <summary>
    /// Initialization goes on over several frames, so the host runs until the service says it is
    /// ready.
    /// </summary>
    private void Start()
    {
        service.InitializeOnEntryAsync(default).Forget();
        host.Until(() => service.Initialized, 0);
    }

    /// <summary>
    /// Runs the host after the request, as the change takes effect over time, and checks that it
    /// has happened before the caller looks at fonts.
    /// </summary>
    private void Switch(string code)
    {
        languages.SetSelectedLocaleName(code);
        host.Run(0.1);
        Assert.Equal(code, languages.GetSelectedLocaleCode());
    }

    [Fact]
    public void New_fonts_stand_ready_before_a_switch_and_old_ones_go_after_it()
    {
        Start();
        Assert.Equal(["Noto Serif CJK JP - Regular"], Chain);
        var former = fonts.Fallbacks[0];

        string[] during = [];
        // The callback runs between loading and switching, so the chain holds the one old font and
        // the two new ones, three in all.
        languages.BeforeSetSelectedLocaleAsyncCallback += _ =>
        {
            during = Chain;
            return Task.CompletedTask;
        };
        Switch("ko");
        Assert.Equal(["Noto Serif CJK JP - Regular", "Noto Sans CJK KR - Regular", "Noto Serif CJK KR - Regular"], during);
        Assert.Equal(["Noto Sans CJK KR - Regular", "Noto Serif CJK KR - Regular"], Chain);
        Assert.True(former.IsDestroyed);

        // Disposal must empty the chain and give back each loaded asset, which the library's count
        // of zero shows after a step.
        service.Dispose();
        host.Step();
        Assert.Empty(Chain);
        Assert.Equal(0, host.Part<AssetLibrary>().Count);
    }

    [Fact]
    public void A_language_gets_its_own_fonts_back_after_one_that_has_none()
    {
        Locale("ja").Metadata.Add(new FontFallback { MainStaticFont = new("serif/ja") });
        Switch("ja");
        Start();
        // Names are kept rather than the asset, because the font may be loaded anew on the way
        // back.
        var own = service.FontFallbackHandler!.StaticReference!.Asset.Name;

        Switch("ko");
        Assert.Same(service.OriginalDefaultFontAsset, service.FontFallbackHandler.StaticReference!.Asset);
        Assert.Empty(Chain);
        Switch("ja");
        Assert.Equal(own, service.FontFallbackHandler.StaticReference.Asset.Name);
        Assert.Equal([own], Chain);
    }

    [Fact]
    public void A_font_from_a_font_file_takes_its_measures_from_the_main_font()
    {
        Locale("en").Metadata.Add(new FontFallback
        {
            MainStaticFont = new("sans/en"),
            UseScaleForMainStaticFont = true,
            ScaleForMainStaticFont = 0.9f,
            RegularTypeface = new("serif/zh-CN"),
            BoldTypeface = new("serif/zh-CN/bold"),
            FontAtlasBuildSettings = new() { MatchMainStaticFontSettings = true },
        });
        Start();
        var made = Assert.Single(service.FontFallbackHandler!.DynamicFonts);
        Assert.Equal(("Noto Serif CJK SC(Dynamic)", "Noto Serif CJK SC(Dynamic)-Bold"), (made.Asset.Name, made.BoldAsset!.Name));
        // The font made from a file takes over the whole face information of the static one, with
        // the scale of 0.9 set above.
        Assert.Equal(service.FontFallbackHandler.StaticReference!.Asset.FaceInfo, made.Asset.FaceInfo);
        Assert.Equal(0.9f, made.Asset.FaceInfo.Scale);
        Assert.True(made.BoldAsset.IsBold);

        // The same language again changes nothing; another one takes the fonts of the default language.
        Switch("en");
        Assert.False(made.Asset.IsDestroyed);
        Switch("ja");
        Assert.True(made.Asset.IsDestroyed && made.BoldAsset.IsDestroyed);
        // The name is the same as before, but the former asset has been destroyed.
        Assert.Equal("Noto Serif CJK SC(Dynamic)", Assert.Single(service.FontFallbackHandler.DynamicFonts).Asset.Name);
    }

    [Fact]
    public void Installed_fonts_belong_to_the_first_language_that_wants_them()
    {
        // Japanese asks for the first two and Korean for all three. Sample Sans is expected to be
        // missing, so two fonts are found: the shared one goes to Japanese with its scale of 0.5,
        // and Korean keeps the last.
        FontName[] names = [new("Sample Sans", "Bold"), new("Noto Sans CJK JP", "Regular"), new("Noto Serif CJK KR", "Bold")];
        Locale("ja").Metadata
            .Add(new SystemFontFallbackSettings { DefaultAtlasSettings = new() { FontNames = names[..2], AtlasSettings = new() { Scale = 0.5f } } });
        Locale("ko").Metadata.Add(new SystemFontFallbackSettings { DefaultAtlasSettings = new() { FontNames = names } });
        Locale("en").Metadata.Add(new FontFallback());
        service.EnableSystemAndDynamicFallbacksAtStartup = true;
        Start();

        var found = service.FontFallbackHandler!.SystemFonts.ToDictionary(x => x.FontName);
        Assert.Equal(names[1..].ToHashSet(), found.Keys.ToHashSet());
        Assert.Equal((Locale("ja"), 0.5f), (found[names[1]].Locale!, found[names[1]].Asset.FaceInfo.Scale));
        Assert.Equal(Locale("ko"), found[names[2]].Locale);
        Assert.Contains("Noto Serif CJK KR - Bold (System Font Fallback)", Chain);
    }

    /// <summary>
    /// The line is cut at its first dash and trimmed, so A-B-C gives A and B-C. Without a dash both
    /// parts are null, and an empty style makes the name invalid.
    /// </summary>
    [Theory]
    [InlineData("Sample Sans - Bold", "Sample Sans", "Bold", true)]
    [InlineData("A-B-C", "A", "B-C", true)]
    [InlineData("Sample -", "Sample", "", false)]
    [InlineData("Sample Sans", null, null, false)]
    public void A_line_names_family_and_style(string line, string? family, string? style, bool isValid)
    {
        var name = FontName.FromLine(line);
        Assert.Equal((family, style, isValid), (name.Name, name.Style, FontName.IsValid(name)));
    }
}
