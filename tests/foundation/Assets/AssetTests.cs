using Autofac;
using Brindle;
using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests.Assets;

public sealed class AssetTests : IDisposable
{
    private readonly Host host = new();
    private readonly string folder = Directory.CreateTempSubdirectory("assets").FullName;
    private readonly AssetLibrary library;
    private readonly AssetCatalogService service;
    private readonly Language language = new();
    private readonly List<string> logged = [];

    private sealed class Language : ILocalization
    {
        public string Code = "en";
        public string GetSelectedLocaleCode() => Code;
        public void SetSelectedLocaleName(string name) => Code = name;
        public string? GetLocalizedString(string? key, string? defaultTable = null, params object?[] args) => key;
        public Task<string?> GetLocalizedFormatAsync(string? key, string? defaultTable = null, params object?[] args) => Task.FromResult(key);
    }

    public AssetTests()
    {
        host.LogSink = x => logged.Add(x.Message);
        host.Part<DataFolder>().Path = Path.Combine(folder, "data");
        using (var picture = Texture.FromPixels(4, 2, new byte[32]))
            picture.Save(Path.Combine(folder, "Cat.png"));
        File.WriteAllText(Path.Combine(folder, "pictures.json"), """{"Cat":{"File":"Cat.png","Parts":{"Square":[1,0,2,1]}},"Kitten":{"File":"Cat.png","Parts":{}}}""");
        foreach (var name in new[] { "Story", "Story_en", "Story_intl", "Only_intl", "Plain" })
            File.WriteAllText(Path.Combine(folder, name + ".txt"), name);
        library = host.Part<AssetLibrary>();
        library.AddFolder(folder);

        var builder = new ContainerBuilder();
        builder.RegisterType<InjectableInstantiator>().InstancePerLifetimeScope();
        builder.RegisterType<StandardAssetScope>().ExternallyOwned();
        builder.RegisterInstance<ILocalization>(language);
        builder.RegisterInstance<ILogger>(new BConsole(host, new() { Output = x => logged.Add(x.Text) }));
        builder.RegisterType<AssetCatalogService>().AsSelf().AsImplementedInterfaces().SingleInstance();
        service = builder.Build().Resolve<AssetCatalogService>();
    }

    public void Dispose()
    {
        host.Dispose();
        Directory.Delete(folder, recursive: true);
    }

    private void WaitFor(Func<bool> condition) => Assert.True(SpinWait.SpinUntil(() =>
    {
        host.Step(0);
        return condition();
    }, TimeSpan.FromSeconds(20)));

    [Fact]
    public void One_load_serves_all_and_the_last_one_out_unloads_it()
    {
        var first = library.Load<Sprite>("Thumbnails/Cat.png[Square]");
        var second = library.Load<Sprite>("Thumbnails/Cat.png[Square]");
        Assert.Equal(first, second);
        WaitFor(() => first.IsDone);
        Assert.Equal(new Rect(1, 1, 2, 1), first.Result!.Part);
        Assert.True(library.Load<Sprite>("Thumbnails/Cat.png[Square]").IsDone);

        var texture = first.Result.Texture;
        for (var i = 0; i < 3; i++)
        {
            Assert.True(texture.IsValid);
            library.Release(second);
            host.Step();
        }
        Assert.False(first.IsValid || texture.IsValid);
        Assert.Equal(0, library.Count);
    }

    [Theory]
    [InlineData("../secret.png")]
    [InlineData("Cat.png[Round]")]
    [InlineData("")]
    [InlineData("Dog")]
    public void What_is_not_there_is_a_failed_load_and_a_word_in_the_log(string address)
    {
        var handle = library.Load<Sprite>(address);
        Assert.Equal((true, AssetStatus.Failed, null), (handle.IsDone, handle.Status, handle.Result));
        Assert.Single(logged);
    }

    [Theory]
    [InlineData("en", "Story", "Story_en")]
    [InlineData("ko", "Folder/Story.txt", "Story_intl")]
    [InlineData("ja", "Story", "Story")]
    [InlineData("ja", "Only", "Only_intl")]
    [InlineData("ko", "Plain", "Plain")]
    [InlineData("ko", "Nothing", null)]
    public void A_language_finds_its_own_variant_first(string code, string address, string? expected)
    {
        language.Code = code;
        var load = service.LoadAssetByLocaleAsync<TextAsset>(address, null);
        WaitFor(() => load.IsCompleted);
        Assert.Equal(expected, load.Result.Asset?.Text);
    }

    [Fact]
    public void A_closed_scope_gives_everything_back_after_three_seconds_whatever_still_loads()
    {
        var scope = service.CreateScope<StandardAssetScope>();
        var both = (scope.LoadAssetAssetAsync<TextAsset>("Story"), scope.LoadAssetAssetAsync<TextAsset>("Story"));
        Assert.Equal(AssetInScopeStatus.Loading, scope.GetAssetInScopeStatus("Story"));
        WaitFor(() => both.Item1.IsCompleted && both.Item2.IsCompleted);
        Assert.Same(both.Item1.Result, both.Item2.Result);
        Assert.Single(service.LoadedAssets[scope]);

        var late = scope.LoadAssetAssetAsync<TextAsset>("Plain");
        scope.ReleaseAssetScope();
        WaitFor(() => late.IsCompleted);
        Assert.Null(late.Result);
        Assert.Null(scope.LoadAssetAssetAsync<TextAsset>("Story").Result);

        host.Run(2.5);
        Assert.Equal(AssetInScopeStatus.Loaded, scope.GetAssetInScopeStatus("Story"));
        host.Run(1);
        Assert.Equal((AssetInScopeStatus.NotLoaded, 0, true), (scope.GetAssetInScopeStatus("Story"), library.Count, scope.AssetScopeReleased));
    }

    [Fact]
    public void A_scope_is_found_from_below_its_owner()
    {
        var (outer, inner) = (new SceneObject("outer"), new SceneObject("inner"));
        inner.Transform.SetParent(outer.Transform);
        var (first, second) = (service.CreateScope<StandardAssetScope>(), service.CreateScope<StandardAssetScope>());
        service.AddScope(first, outer);
        service.AddScope(second, inner);
        Assert.Same(first, service.GetScope(inner));
        service.DestroyScope(first);
        Assert.Same(second, service.GetScope(inner));
        Assert.Null(service.GetScope(outer));
    }
}
