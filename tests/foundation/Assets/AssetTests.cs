/*
 * Checks how assets are found, shared and given back, in AssetLibrary itself and through
 * AssetCatalogService, which adds languages and scopes. The constructor writes a small picture, a
 * list of names and some texts into a temporary folder before the library reads it, then resolves
 * the service from a container. A load may be done later than its call, so tests run the host
 * until it is and only then compare. Loads are counted: what was given back as often as it was
 * loaded goes when the host steps, so tests step before they look.
 */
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
    private readonly Untranslated language = new();
    private readonly List<string> logged = [];

    public AssetTests()
    {
        // Messages come from the host and from the service's console, and both end in logged,
        // where some tests expect an exact number of them.
        host.LogSink = x => logged.Add(x.Message);
        using (var picture = Texture.FromPixels(4, 2, new byte[32]))
            picture.Save(Path.Combine(folder, "Cat.png"));
        // Square is given as left, top, width and height, counted from the upper left corner.
        // Kitten is a second name for the same file.
        File.WriteAllText(Path.Combine(folder, "pictures.json"),
            """{"Cat":{"File":"Cat.png","Parts":{"Square":[1,0,2,1]}},"Kitten":{"File":"Cat.png","Parts":{}}}""");
        // Each text is the name of its own file, so a loaded text tells which variant was chosen.
        foreach (var name in new[] { "Story", "Story_en", "Story_intl", "Only_intl", "Plain" })
            File.WriteAllText(Path.Combine(folder, name + ".txt"), name);
        library = host.Part<AssetLibrary>();
        library.AddFolder(folder);

        var builder = new ContainerBuilder();
        builder.RegisterType<InjectableInstantiator>().InstancePerLifetimeScope();
        // ExternallyOwned keeps Autofac from disposing the scopes, so their end is left to the
        // service and the tests.
        builder.RegisterType<StandardAssetScope>().ExternallyOwned();
        builder.RegisterInstance<ILocalization>(language);
        builder.RegisterInstance<ILogger>(new BConsole(host, new() { Output = x => logged.Add(x.Text) }));
        builder.RegisterType<AssetCatalogService>().AsSelf().AsImplementedInterfaces().SingleInstance();
        service = builder.Build().Resolve<AssetCatalogService>();
    }

    /// <summary>
    /// The host goes first, so that it is done with the files when the folder is deleted.
    /// </summary>
    public void Dispose()
    {
        host.Dispose();
        Directory.Delete(folder, recursive: true);
    }

    /// <summary>
    /// Runs the host instead of blocking, since a load may be unfinished when its call returns.
    /// </summary>
    private void WaitFor(Func<bool> condition) => host.Until(condition, 0);

    [Fact]
    public void A_large_picture_that_nobody_looks_at_is_read_again_when_somebody_does()
    {
        var file = Path.Combine(folder, "Wall.png");
        // Every fourth byte is an alpha of 255, so saving and reading leave the colours as they
        // are. The other bytes hold the row, since 1024 pixels of 4 bytes make 4096 a row, and
        // begin again at 0 with row 256.
        var pixels = Enumerable.Range(0, 1024 * 512 * 4).Select(static x => (byte)(x % 4 == 3 ? 255 : x / 4096)).ToArray();
        // Stories load pictures ahead that they show much later, or never.
        var ahead = Path.Combine(folder, "Ahead.png");
        using (var picture = Texture.FromPixels(1024, 512, pixels))
        {
            picture.Save(file);
            picture.Save(ahead);
        }
        File.WriteAllText(Path.Combine(folder, "Ahead.json"),
            """{"Size": [8, 8], "Neck": [4, 4], "Face": [4, 4, 1], "Layers": [{"Name": "Hat", "From": [0, 0, 8, 8], "To": [0, 0]}]}""");
        // The folder was read in the constructor, so files added since then have to be looked for.
        library.Refresh();
        var (wall, later, person) = (library.Load<Texture>("Wall"), library.Load<Texture>("Ahead"), library.Load<Actor>("Ahead"));
        WaitFor(() => wall.IsDone && later.IsDone && person.IsDone);
        Assert.Equal(pixels, wall.Result!.ReadPixels());

        // After the first rest, reading the pixels brings them back from the file. The files are
        // deleted only after the second, when the memory has been given back, so there is nothing
        // left to read from and the textures turn invalid.
        LookElsewhere();
        Assert.Equal(pixels, wall.Result.ReadPixels());
        LookElsewhere();
        File.Delete(file);
        File.Delete(ahead);
        Assert.False(wall.Result.IsValid || later.Result!.IsValid || person.Result!.Texture.IsValid);
        Assert.Contains(logged, static x => x.Contains("Wall.png isn't shown"));
    }

    /// <summary>Runs long enough for pictures that aren't drawn to give back their memory.</summary>
    private void LookElsewhere() => host.Run(61);

    [Fact]
    public void One_load_serves_all_and_the_last_one_out_unloads_it()
    {
        var first = library.Load<Sprite>("Thumbnails/Cat.png[Square]");
        var second = library.Load<Sprite>("Thumbnails/Cat.png[Square]");
        Assert.Equal(first, second);
        WaitFor(() => first.IsDone);
        // The list counts from the top and Part from the bottom: in a picture 2 high, 2 - 0 - 1 =
        // 1.
        Assert.Equal(new Rect(1, 1, 2, 1), first.Result!.Part);
        // This third load makes three to give back, as many as the loop below releases. The
        // texture has to outlast the first two releases.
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

    [Fact]
    public void One_picture_is_read_once_whatever_it_is_called()
    {
        var texture = library.Load<Texture>("Cat");
        Assert.Equal(texture, library.Load<Texture>("Pets/Cat.png"));
        Assert.Equal(texture, library.Load<Texture>("Kitten"));
        // Sprites are made for each address and keep it as their name, but share the one texture
        // to which the three names above lead.
        var (whole, square) = (library.Load<Sprite>("Kitten"), library.Load<Sprite>("Cat.png[Square]"));
        WaitFor(() => whole.IsDone && square.IsDone);
        Assert.Same(texture.Result, whole.Result!.Texture);
        Assert.Same(texture.Result, square.Result!.Texture);
        Assert.Equal(("Kitten", "Cat.png[Square]"), (whole.Result.Name, square.Result.Name));
    }

    [Fact]
    public void A_sprite_given_back_twice_in_one_frame_costs_the_others_no_picture()
    {
        var (kept, fickle) = (library.Load<Sprite>("Cat"), library.Load<Sprite>("Cat[Square]"));
        WaitFor(() => kept.IsDone && fickle.IsDone);
        library.Release(fickle);
        // The sprite is loaded again before the host has stepped, so it is given back twice in one
        // frame. If both were carried out, the texture would lose a count that belongs to kept.
        library.Release(library.Load<Sprite>("Cat[Square]"));
        host.Step();
        host.Step();
        Assert.True(kept.Result!.Texture.IsValid);
    }

    [Fact]
    public void A_picture_given_back_then_used_once_more_by_a_sprite_goes_with_it()
    {
        var texture = library.Load<Texture>("Cat");
        WaitFor(() => texture.IsDone);
        library.Release(texture);
        // At this moment the texture has been given back but not yet unloaded. The sprite takes it
        // up once more, and a single step has to clear both.
        library.Release(library.Load<Sprite>("Cat"));
        host.Step();
        Assert.Equal(0, library.Count);
    }

    [Fact]
    public void A_broken_file_can_be_mended_while_somebody_still_holds_the_failed_load()
    {
        var file = Path.Combine(folder, "Torn.png");
        File.WriteAllText(file, "no picture");
        library.Refresh();
        var torn = library.Load<Texture>("Torn");
        WaitFor(() => torn.IsDone);
        Assert.Equal(AssetStatus.Failed, torn.Status);
        Assert.Contains("Torn.png", Assert.Single(logged));

        // A failed load isn't handed out again, so the next call makes a new one though torn is
        // still held. Giving torn back afterwards must not take the new load out of the library.
        // The name is known already, so no Refresh is needed.
        File.Copy(Path.Combine(folder, "Cat.png"), file, overwrite: true);
        var mended = library.Load<Texture>("Torn");
        WaitFor(() => mended.IsDone);
        library.Release(torn);
        host.Step();
        Assert.Equal(mended, library.Load<Texture>("Torn"));
        Assert.Equal(4, mended.Result!.Width);
    }

    [Fact]
    public void A_template_shares_the_load_that_others_wait_for()
    {
        var loading = library.Load<Sprite>("Cat");
        Assert.False(loading.IsDone);
        // Read gives its value at once, so the load that was still open is finished within this
        // call and not started a second time.
        var inTemplate = host.Part<TemplateValueParser>().Read(typeof(Sprite), "Cat");
        Assert.Same(inTemplate, loading.Result);
        WaitFor(() => library.Load<Texture>("Cat").IsDone);
        Assert.Same(loading.Result!.Texture, library.Load<Texture>("Cat").Result);
    }

    [Theory]
    [InlineData("../secret.png")]
    [InlineData("Cat.png[Round]")]
    [InlineData("Cat.part2")]
    [InlineData("")]
    [InlineData("Dog")]
    public void What_is_not_there_is_a_failed_load_and_a_word_in_the_log(string address)
    {
        // The load fails within the call, without a step of the host. A picture that exists but
        // lacks the named part fails too, as Round shows.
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
        // A language's own variant comes first, as Story_en does for en. Without one, ko takes
        // _intl before the plain file, while ja takes the plain file first and gets Only_intl just
        // because there is no Only. Folder and extension don't stand in the way: Folder/Story.txt
        // leads to Story_intl.
        language.SetSelectedLocaleName(code);
        var load = service.LoadAssetByLocaleAsync<TextAsset>(address, null);
        WaitFor(() => load.IsCompleted);
        Assert.Equal(expected, load.Result.Asset?.Text);
        // The log names a missing asset.
        Assert.Equal(expected is null, logged.Exists(x => x.Contains($"'{address}'", StringComparison.Ordinal)));
    }

    [Fact]
    public void A_part_of_a_picture_has_variants_too()
    {
        using (var picture = Texture.FromPixels(4, 2, new byte[32]))
            picture.Save(Path.Combine(folder, "Cat_en.png"));
        File.WriteAllText(Path.Combine(folder, "pictures.json"),
            """{"Cat":{"File":"Cat.png","Parts":{"Square":[1,0,2,1]}},"Cat_en":{"File":"Cat_en.png","Parts":{"Square":[1,0,2,1]}}}""");
        library.Refresh();
        // The language belongs to the picture and not to the part, so Cat[Square] leads to the
        // Square of Cat_en.
        var found = service.LoadResourceLocationByLocaleAsync("Cat[Square]", typeof(Sprite), "en").Result;
        Assert.EndsWith("Cat_en.png", found?.File);
    }

    [Theory]
    [InlineData(MergeMode.Union, "Cat Kitten Story")]
    [InlineData(MergeMode.UseFirst, "Cat")]
    [InlineData(MergeMode.Intersection, "")]
    public void Several_addresses_lead_to_all_their_files_or_to_common_ones(MergeMode mode, string expected)
    {
        // One loader for both endings lets a single type find pictures and texts. Union lists Cat
        // and Kitten both, though they are one file; Intersection is empty, since Story doesn't
        // lead to that file.
        library.Add(new AssetLoader<Verse>(_ => new(), ".png", ".txt"));
        var found = service.LoadResourceLocationsAsync(["Cat", "Kitten", "Story"], mode, typeof(Verse));
        Assert.Equal(expected, string.Join(" ", found.Result!.Select(x => x.PrimaryKey)));
    }

    [Fact]
    public void A_closed_scope_gives_everything_back_after_three_seconds_whatever_still_loads()
    {
        var scope = service.CreateScope<StandardAssetScope>();
        // The second call joins the first, so both give the same object and the scope lists it
        // once.
        var both = (scope.LoadAssetAssetAsync<TextAsset>("Story"), scope.LoadAssetAssetAsync<TextAsset>("Story"));
        Assert.Equal(AssetInScopeStatus.Loading, scope.GetAssetInScopeStatus("Story"));
        WaitFor(() => both.Item1.IsCompleted && both.Item2.IsCompleted);
        Assert.Same(both.Item1.Result, both.Item2.Result);
        Assert.Single(service.LoadedAssets[scope]);

        // A load under way when the scope closes ends with null, and a later one gives null at
        // once. Neither may leave a count behind, since the library has to be empty in the end.
        var late = scope.LoadAssetAssetAsync<TextAsset>("Plain");
        scope.ReleaseAssetScope();
        WaitFor(() => late.IsCompleted);
        Assert.Null(late.Result);
        Assert.Null(scope.LoadAssetAssetAsync<TextAsset>("Story").Result);

        // This and the next run reach 2.5 and 3.5 seconds after closing, one on either side of the
        // wait.
        host.Run(2.5);
        Assert.Equal(AssetInScopeStatus.Loaded, scope.GetAssetInScopeStatus("Story"));
        host.Run(1);
        Assert.Equal((AssetInScopeStatus.NotLoaded, 0, true), (scope.GetAssetInScopeStatus("Story"), library.Count, scope.AssetScopeReleased));
    }

    [Fact]
    public void What_a_restart_takes_over_is_not_given_back_by_its_scope_again()
    {
        var shown = library.Load<Texture>("Cat");
        var scope = service.CreateScope<StandardAssetScope>();
        var load = scope.LoadAssetAssetAsync<Texture>("Cat");
        WaitFor(() => load.IsCompleted);

        scope.ReleaseAssetScope();
        // The service hands over its handles and the test releases them. The scope's wait is still
        // running, and a second release at its end would take away the count that shown holds.
        service.TakeLoadedAssets().ForEach(library.Release);
        host.Run(4);
        Assert.True(shown.Result!.IsValid);
    }

    [Fact]
    public void Who_shares_a_load_keeps_the_asset_when_the_one_who_started_it_gives_up()
    {
        var (scope, other) = (service.CreateScope<StandardAssetScope>(), service.CreateScope<StandardAssetScope>());
        using var cancel = new CancellationTokenSource();
        var first = service.LoadAssetScopedAsync<Texture>("Cat", scope, cancel.Token);
        var second = service.LoadAssetScopedAsync<Texture>("Cat", scope);
        var elsewhere = other.LoadAssetAssetAsync<Texture>("Cat");
        // The token is cancelled before the loads are awaited. It empties the first result alone;
        // the scope still holds the texture for second, even after the other scope has been given
        // back.
        cancel.Cancel();
        WaitFor(() => first.IsCompleted && second.IsCompleted && elsewhere.IsCompleted);
        service.ReleaseScope(other);
        host.Step();
        Assert.Equal((null, true), (first.Result, second.Result!.IsValid));
    }

    [Fact]
    public void A_scope_is_found_from_below_its_owner()
    {
        var (outer, inner) = (new SceneObject("outer"), new SceneObject("inner"));
        inner.Transform.SetParent(outer.Transform);
        var (first, second) = (service.CreateScope<StandardAssetScope>(), service.CreateScope<StandardAssetScope>());
        service.AddScope(first, outer);
        service.AddScope(second, inner);
        // The outer owner's scope wins while it exists, even over the one added to inner itself.
        // The search goes up and not down, so outer finds nothing once first is gone.
        Assert.Same(first, service.GetScope(inner));
        service.DestroyScope(first);
        Assert.Same(second, service.GetScope(inner));
        Assert.Null(service.GetScope(outer));
    }

    [Fact]
    public void One_address_can_be_loaded_as_several_types_in_one_scope()
    {
        var scope = service.CreateScope<StandardAssetScope>();
        // The scope has to tell loads apart by type as well as address. With the address alone,
        // one load would hide the other and stay in the library after the release.
        var (sprite, texture) = (scope.LoadAssetAssetAsync<Sprite>("Cat"), scope.LoadAssetAssetAsync<Texture>("Cat"));
        WaitFor(() => sprite.IsCompleted && texture.IsCompleted);
        Assert.Same(sprite.Result!.Texture, texture.Result);
        service.ReleaseScope(scope);
        host.Step();
        host.Step();
        Assert.Equal(0, library.Count);
    }

    /// <summary>
    /// Has no members of its own; the loader that a test adds decides which files become one.
    /// </summary>
    private sealed class Verse : DataAsset;

    [Fact]
    public void Data_is_found_by_its_own_type_and_by_the_one_all_data_shares()
    {
        // The loader puts the file's text into Name, so Plain.txt gives a Verse named Plain.
        library.Add(new AssetLoader<Verse>(x => new() { Name = File.ReadAllText(x.File) }, ".txt"));
        var scope = service.CreateScope<StandardAssetScope>();
        var (byType, byBase) = (scope.LoadAssetByTypeAsync("Plain", typeof(Verse)), scope.LoadAssetByTypeAsync("Plain", typeof(DataAsset)));
        WaitFor(() => byType.IsCompleted);
        Assert.Equal("Plain", Assert.IsType<Verse>(byType.Result).Name);
        Assert.Null(byBase.Result);
    }

    [Theory]
    [InlineData(false, false, new string[0])]
    [InlineData(true, false, new[] { "Checking for catalog updates", "No catalog updates found" })]
    [InlineData(true, true, new[] { "Checking for catalog updates", "Catalog updates found", "Catalogs updated" })]
    public void New_files_are_looked_for_when_the_last_session_asked(bool isAsked, bool hasNews, string[] expected)
    {
        // Written after the library has read the folder, so the file stays unknown until an update
        // looks again.
        if (hasNews)
            File.WriteAllText(Path.Combine(folder, "News.txt"), "fresh");
        // The mark in the preferences asks the next start for a search. InitializeOnEntryAsync
        // removes it, so one request leads to one search.
        if (isAsked)
            host.Part<Preferences>().SetInt(AssetCatalogService.UpdateCatalogPreferenceKey, 1);

        Assert.True(service.InitializeOnEntryAsync(default)!.IsCompletedSuccessfully);
        // A message from the console has a prefix before " | ", so the last piece is compared
        // alone.
        Assert.Equal(["Asset catalog initializing", "Asset catalog initialization completed", .. expected], logged.Select(x => x.Split(" | ")[^1]));
        Assert.False(host.Part<Preferences>().HasKey(AssetCatalogService.UpdateCatalogPreferenceKey));
        Assert.Equal(isAsked && hasNews, library.FindLocations("News", typeof(TextAsset)).Count == 1);
    }

    [Fact]
    public void Copies_and_scenes_go_when_their_handle_is_given_back()
    {
        File.WriteAllText(Path.Combine(folder, "Lamp.xml"), """<object name="Lamp"/>""");
        // Lamp.xml is a template, so the folder has to be known to the template library as well.
        host.Part<TemplateLibrary>().AddFolder(folder);
        var copy = service.InstantiateSceneObjectAsync("Lamp", new(null, InWorldSpace: true, Position: new(1, 2, 3)));
        var lamp = copy.Result!;
        Assert.Equal(new(1, 2, 3), lamp.Transform.Position);
        service.ReleaseSceneObjectInstance(lamp);
        host.Step();
        // The variable still holds the object. Its type's own == counts a destroyed object as
        // null, which Assert.Null, looking at the reference, would not see.
        Assert.True(lamp == null);

        var main = host.Scenes.Active;
        var added = service.LoadSceneAsync("Lamp", LoadSceneMode.Additive);
        var lasting = host.Scenes.Persistent;
        // Loaded without a mode, a scene replaces those loaded before, main and added alike, but
        // not the persistent one.
        var alone = service.LoadSceneAsync("Lamp");
        Assert.Equal((false, false, true, true), (main.IsLoaded, added.Result!.Scene.IsLoaded, alone.Result!.Scene.IsLoaded, lasting.IsLoaded));
        var scene = alone.Result.Scene;
        service.UnloadSceneAsync(alone);
        host.Step();
        Assert.False(scene.IsLoaded);
        Assert.Equal(AssetStatus.Failed, service.LoadSceneAsync("Nowhere").Status);
    }
}
