/*
 * Logs in with the game's own services and lists the player's characters. Starting the view builds
 * a container from the boot template, runs the start-up queue, then reads the inventory and fills
 * an observable list, with progress or failure told in Status. Each cell turns one character into
 * texts and pictures. The view owns the container and each cell owns its asset handles; both give
 * them up when their binding is destroyed.
 */
using Autofac;
using Brindle;
using Brindle.Battle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The characters of the gallery's own player, the best first, live from its world.</summary>
[Gallery("Characters", "Game")]
public sealed class CharactersPage() : TemplatePage("Gallery/Characters");

public sealed class CharactersPageView : ObservableComponent
{
    private readonly ListModel<MonsterInstanceDetails> characters = [];
    /// <summary>
    /// Null until LogInAsync has built it, and kept after a failed login, so OnBindingDestroyed
    /// disposes it in either case.
    /// </summary>
    private IContainer? services;
    private string status = "Knocking at the gate...";

    public ListModel<MonsterInstanceDetails> Characters => characters;
    public string Status { get => status; private set => SetProperty(ref status, value); }

    protected override void OnStarted() => ShowAsync().Forget();

    protected override void OnBindingDestroyed() => services?.Dispose();

    private async Task ShowAsync()
    {
        if (!await LogInAsync())
        {
            Status = $"No world answers at {Host.Part<WorldAddress>().Address}.";
            return;
        }
        // The services can be resolved without a null check here because a successful login has
        // set the container.
        var (player, inventory) = (services!.Resolve<PlayerDataService>(), services!.Resolve<INLInventoryProvider>());
        var catalogues = services!.Resolve<NLMultiModelContainerProvider>();
        List<MonsterInstanceDetails> all = [.. inventory.GetMonsters().Select(x => MonsterInstanceDetails.Get(x, catalogues, player.Rank))];
        // Sorted before anything is added, so the bound list receives the characters in their
        // final order.
        all.Sort(MonsterInstanceDetails.CreateDefaultSorter());
        foreach (var character in all)
            characters.Add(character);
        Status = $"Rank {player.Rank}, total power {player.TotalPower:N0}";
    }

    /// <summary>The game's own services and its own start, without its screens.</summary>
    private async Task<bool> LogInAsync()
    {
        // The boot object lends its parts and never comes to life.
        var boot = ObjectCopier.Copy(Host.Part<TemplateLibrary>().Get("StartUp/Boot"));
        var builder = new ContainerBuilder();
        // Registers the game's services through the copied boot object's scope, so the page uses
        // the same setup as the game.
        boot.GetComponent<GameLifetimeScope>()!.Configure(builder);
        services = builder.Build();
        var queue = new StartUpQueue(static (_, text) => Log.Info(text));
        try
        {
            // Both must hold: the queue finished with success, and a user was loaded. A start that
            // ends without a user counts as a failed login.
            return await queue.RunAsync(services.Resolve<IReadOnlyList<IGameEntryPointInitializerAsync>>(), DestroyToken) && services.Resolve<PlayerDataService>().User is not null;
        }
        catch (Exception e) when (!DestroyToken.IsCancellationRequested)
        {
            Log.Exception(e, nameof(CharactersPage));
            return false;
        }
    }
}

public sealed class CharactersPageList : ListModelContentProvider<MonsterInstanceDetails>;

public sealed class CharactersPageCell : ListElementT<MonsterInstanceDetails>
{
    [Authored] private Image portrait = null!;
    [Authored] private Image rarity = null!;
    [Authored] private Label title = null!;
    [Authored] private Label level = null!;
    [Authored] private Label power = null!;
    [Authored] private Label skills = null!;
    [Authored] private Image[] gear = [];

    private readonly Dictionary<Image, AssetHandle<Sprite>> pictures = [];

    protected override void HandleAfterItemChanged(MonsterInstanceDetails? old, MonsterInstanceDetails? value)
    {
        // An emptied cell keeps its texts and handles until the next character arrives or the cell
        // is destroyed.
        if (value is null)
            return;
        var texts = Host.Part<StringTables>();
        // Falls back to the plain name when the table has no text for the key.
        title.Text = texts.Get("Monsters", value.NameKey) ?? value.Name;
        level.Text = $"Level {value.Level} of {value.CurrentMaxLevel}";
        power.Text = $"{value.Power:N0}";
        skills.Text = string.Join(", ", value.ActiveSkills.Select(x => texts.Get("Monsters", x.Name!)));
        Show(portrait, value.ImageThumbnailAddress + "[Square]");
        Show(rarity, "Rarity_" + value.RarityName);
        // The order must match the authored gear images: card, main accessory, perfume, broche,
        // then the three spirits. A null marks an empty slot and hides its image.
        string?[] worn =
        [
            value.PostCardDetails is { } card ? card.PostCard.SpriteThumbnailAddress() + "[Square]" : null,
            value.MainAccessoryDetails?.ImageThumbnailAddress, value.SubAccessoryPerfumeDetails?.ImageThumbnailAddress, value.SubAccessoryBrocheDetails?.ImageThumbnailAddress,
            value.SpiritADetails?.IconAddress, value.SpiritBDetails?.IconAddress, value.SpiritCDetails?.IconAddress,
        ];
        // Walks the authored images, so there may be fewer than the seven addresses but not more.
        for (var i = 0; i < gear.Length; i++)
            Show(gear[i], worn[i]);
    }

    protected override void OnBindingDestroyed()
    {
        foreach (var handle in pictures.Values)
            Host.Part<AssetLibrary>().Release(handle);
    }

    /// <summary>Keeps the former picture until the next one is there, unless the cell has gone on to another character.</summary>
    private void Show(Image image, string? address)
    {
        var library = Host.Part<AssetLibrary>();
        // The entry is removed along with the release; if it stayed after a null address,
        // OnBindingDestroyed would release the same handle again.
        if (pictures.Remove(image, out var former))
            library.Release(former);
        // Hidden at once, so a reused cell doesn't show the former character's picture beside the
        // new name while loading.
        image.Enabled = false;
        if (address is null)
            return;
        // Stored before WhenDone is called, because the callback compares against this entry and
        // would reject a picture if it ran first.
        var handle = pictures[image] = library.Load<Sprite>(address);
        handle.WhenDone(loaded =>
        {
            // A late load whose image has since been given another address no longer matches and
            // is ignored. A load without a result leaves the image hidden.
            if (pictures.GetValueOrDefault(image) == loaded)
                (image.Sprite, image.Enabled) = (loaded.Result, loaded.Result is not null);
        });
    }
}
