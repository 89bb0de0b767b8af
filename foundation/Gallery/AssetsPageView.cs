/*
 * Lets the user browse the library by tab, search text and selection, and previews the selected
 * asset. Each tab stands for one asset type, whose items are described once and then kept; Filter
 * narrows them into the bound list. Choosing an item loads it asynchronously, and the view keeps
 * the handle of the shown asset until the next one replaces it or the binding is destroyed. The
 * address asked for last decides whether a finished load is still wanted.
 */
using System.Globalization;
using CommunityToolkit.Mvvm.Input;
using Nightlore.Engine;

namespace Brindle;

/// <summary>Lists all assets in the content folders by type and name, and shows or plays the selected one.</summary>
public sealed partial class AssetsPageView : ObservableComponent
{
    private const int LongestText = 600;
    /// <summary>
    /// The index of a tab is also the index into this table and into the kept lists, so the
    /// authored tabs must follow the same order.
    /// </summary>
    private static readonly (Type Type, string Icon)[] kinds =
        [(typeof(Sprite), "star"), (typeof(Actor), "people"), (typeof(AudioClip), "sound"), (typeof(TextAsset), "book")];

    [Authored] private SceneObject[] tabs = [];
    [Authored] private TextField search = null!;
    [Authored] private Image picture = null!;
    [Authored] private ActorImage person = null!;
    [Authored] private Icon note = null!;
    [Authored] private Label text = null!;
    [Authored] private Label title = null!;
    [Authored] private Label facts = null!;
    [Authored] private Label count = null!;
    [Authored] private AudioSource speaker = null!;

    /// <summary>
    /// An entry is null until its tab is first filtered, and is not rebuilt afterwards.
    /// </summary>
    private readonly AssetsPageItem[]?[] all = new AssetsPageItem[kinds.Length][];
    private AssetLibrary library = null!;
    private ListModel<AssetsPageItem> items = [];
    private AssetHandle shown;
    /// <summary>
    /// Outlives a change of tab or search, so that the selection can be found again in a new list
    /// and a late load can be recognised.
    /// </summary>
    private string? wanted;
    private int kind;
    /// <summary>
    /// No count equals -1, so this value makes OnUpdate write the line again.
    /// </summary>
    private int inMemory = -1;
    private int chosen = -1;

    public ListModel<AssetsPageItem> Items { get => items; private set => SetProperty(ref items, value); }
    public int Chosen { get => chosen; private set => SetProperty(ref chosen, value); }

    [Wired]
    public void ShowKind(int index)
    {
        ListsPageView.ShowChosen(tabs[kind], false);
        kind = index;
        ListsPageView.ShowChosen(tabs[kind], true);
        Filter();
        // With an empty list the former asset simply stays on display.
        if (Items.Count > 0)
            Choose(0);
    }

    protected override void OnAwake()
    {
        library = Host.Part<AssetLibrary>();
        search.OnValueChanged.AddListener(_ => Filter());
    }

    protected override void OnStarted() => ShowKind(0);

    protected override void OnUpdate()
    {
        // Filter resets inMemory, so a new number of found items gets past this check even if the
        // library's count is the same.
        if (inMemory == library.Count)
            return;
        inMemory = library.Count;
        count.Text = $"{Items.Count:N0} found, {inMemory:N0} in memory";
    }

    protected override void OnBindingDestroyed() => library.Release(shown);

    private void Filter()
    {
        // BelongsHere and Describe read the current kind, so the query has to run to its end here,
        // before the tab can change. The collection expression does that.
        var known = all[kind] ??= [.. library.AddressesOf(kinds[kind].Type).Where(BelongsHere).Select(Describe)];
        Items = new(known.Where(x => x.Address.Contains(search.Text.Trim(), StringComparison.OrdinalIgnoreCase)).ToList());
        // Gives -1 if the wanted asset is not in the new list, which leaves no row chosen.
        Chosen = Items.ToList().FindIndex(x => x.Address == wanted);
        inMemory = -1;
    }

    /// <summary>Characters also have pictures and texts, but these are listed only in the characters' own tab.</summary>
    private bool BelongsHere(string address) => address.StartsWith("Actor", StringComparison.Ordinal) == (kinds[kind].Type == typeof(Actor));

    /// <summary>
    /// Cutting off the prefix relies on BelongsHere, which lets only addresses with that prefix
    /// into the actors' tab. An address "ActorWes" would give the thumbnail "Wes[Square]".
    /// </summary>
    private AssetsPageItem Describe(string address) => new(address,
        kinds[kind].Type == typeof(Sprite) ? address
        : kinds[kind].Type == typeof(Actor) ? $"{address["Actor".Length..]}[Square]"
        : null,
        kinds[kind].Icon);

    /// <summary>Loads and shows an asset. The former one stays visible until then.</summary>
    [RelayCommand]
    private void Choose(int index)
    {
        Chosen = index;
        // The local copy is for the callback, since the field may hold another address by the time
        // the load is done.
        var address = wanted = Items[index].Address;
        var type = kinds[kind].Type;
        library.Load(address, type).WhenDone(loaded =>
        {
            // The user has chosen something else or the view is gone. The handle is released here
            // because it was never stored in a field.
            if (IsDestroyed || wanted != address)
            {
                library.Release(loaded);
                return;
            }
            Show(loaded);
            // Released only after Show has moved the widgets on to the new asset, so that they
            // don't display one that was given back.
            library.Release(shown);
            shown = loaded;
            title.Text = address;
            facts.Text = $"{FactsOf(loaded)}, {SizeOf(library.FindLocations(address, type)[0])}";
        });
    }

    private void Show(AssetHandle loaded)
    {
        (picture.Sprite, picture.Enabled) = (loaded.Result as Sprite, loaded.Result is Sprite);
        // Here wanted is the address of the loaded asset, because Choose has just compared the
        // two.
        person.Address = loaded.Result is Actor ? wanted : null;
        note.Enabled = loaded.Result is AudioClip;
        text.Text = loaded.Result is TextAsset read ? read.Text.Length > LongestText ? read.Text[..LongestText] : read.Text : "";
        speaker.Stop();
        speaker.Clip = loaded.Result as AudioClip;
        if (speaker.Clip is not null)
            speaker.Play();
    }

    private static string FactsOf(AssetHandle loaded) => loaded.Result switch
    {
        Sprite sprite => $"{sprite.Size.X:0} x {sprite.Size.Y:0} pixels",
        Actor actor => $"{actor.Layers.Count} layers",
        AudioClip clip => $"{clip.Length:0.0} seconds, {(clip.Channels == 1 ? "mono" : "stereo")}",
        TextAsset read => $"{read.Text.Length:N0} characters",
        _ => $"not loaded: {loaded.Failure?.Message}",
    };

    /// <summary>
    /// The slice drops the dot of the extension. Sizes are rounded to whole kilobytes, so a PNG
    /// file of 2,048 bytes reads "PNG of 2 KB" and one of 300 bytes "PNG of 0 KB".
    /// </summary>
    private static string SizeOf(ResourceLocation location) =>
        string.Create(CultureInfo.CurrentCulture,
            $"{Path.GetExtension(location.File)[1..].ToUpperInvariant()} of {new FileInfo(location.File).Length / 1024.0:N0} KB");
}
