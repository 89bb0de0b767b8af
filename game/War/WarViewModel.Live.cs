using System.Text.Json;
using System.Text.Json.Nodes;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// Follows the war: the whole state once, then difference by difference in the order of their versions. A gap, or a lost line, asks for the whole again.
/// </summary>
public sealed partial class WarViewModel
{
    /// <summary>Whoever has fought for another house stays there until the next war.</summary>
    private const int MostLooksForSelf = 5;
    private const string Tag = "War";
    private const int OldPacketsAllowed = 3;
    private const double SecondsBetweenSubscriptions = 2.5;
    private const double SecondsUntilInterim = 1;

    private readonly List<(WarStreamPacket Packet, int Version)> pendingWarDiffs = [];

    private int looksForSelf;

    /// <summary>The whole state is there. Until then, packets wait.</summary>
    private bool canStreamWar;
    private bool isReconnecting;
    private int oldPackets;
    private JsonNode? currentWarStateTree;
    private JsonNode? diffFromInterimStateTree;
    private CancellationTokenSource? interimDelay;

    [ObservableProperty] private WarCachedDataClient? cachedClient;
    [ObservableProperty] private WarClientCosmetics? clientCosmetics;

    public WarClient? CurrentWarState { get; private set; }

    /// <summary>What made the present state of the one before. It holds while the change is told.</summary>
    public WarDiff WarClientDiff { get; private set; }

    public void OnWarStreamPackage(WarStreamPacket packet, int version)
    {
        if (needToClose || IsClosed)
            return;
        if (!canStreamWar || CurrentWarState is not { Version: var current })
        {
            pendingWarDiffs.Add((packet, version));
            return;
        }
        if (version < current)
        {
            logger.Log($"Packet cur is {current} > {version}. Attempts {++oldPackets}/{OldPacketsAllowed}");
            if (oldPackets > OldPacketsAllowed)
                CloseWarUIAndDisplayPopupMessageAsync().Forget();
        }
        else if (version == current + 1)
        {
            Apply(packet);
        }
        else if (version > current)
        {
            logger.LogError(Tag, $"Got a war packet with version {version} but we are missing versions {current + 1} to {version - 1}");
            ReconnectToWarTopicAsync().Forget();
        }
    }

    public async Task OnTopicSubscriptionSuccessAsync()
    {
        var tree = await warService.GetFullWarStateTreeAsync(Instance);
        if (IsClosed)
            return;
        if (tree is null)
        {
            logger.LogError(Tag, "Full war state was null");
            ReconnectToWarTopicAsync().Forget();
            return;
        }
        SetState(tree, WarDiff.DontPatch);
        canStreamWar = true;
        // Whoever was cut off may have missed the word that names or scores are new.
        if (CachedClient is not null)
            InitializeCacheDataAndCosmeticsAndLoadMapAsync().Forget();
        (WarStreamPacket Packet, int Version)[] held = [.. pendingWarDiffs.OrderBy(static x => x.Version)];
        pendingWarDiffs.Clear();
        foreach (var (packet, version) in held.Where(x => x.Version > CurrentWarState!.Version))
            OnWarStreamPackage(packet, version);
    }

    public void OnTopicError(string errorMessage) => ReconnectToWarTopicAsync().Forget();

    public void OnPacketStreamReceivedCacheAndCosmeticsRequiresUpdate() => InitializeCacheDataAndCosmeticsAndLoadMapAsync().Forget();

    /// <summary>One at a time, and never sooner than some seconds after the last.</summary>
    private async Task ReconnectToWarTopicAsync()
    {
        canStreamWar = false;
        if (isReconnecting || IsClosed)
            return;
        isReconnecting = true;
        try
        {
            await warService.SubscribeToWarStreamAsync(Instance);
            await Wait.Seconds(SecondsBetweenSubscriptions, closed.Token);
        }
        catch (OperationCanceledException)
        {
            // The screen was closed.
        }
        finally
        {
            isReconnecting = false;
        }
        if (!canStreamWar && !IsClosed)
            ReconnectToWarTopicAsync().Forget();
    }

    private void Apply(WarStreamPacket packet)
    {
        interimDelay?.Cancel();
        interimDelay = null;
        ApplyInterimState();
        Patch(packet.DiffFromLastFinalState is { } bytes ? warService.UncompressBytesToTree(bytes) : null);
        if (packet.OptionalDiffFromInterimState is not { } interim)
            return;
        diffFromInterimStateTree = warService.UncompressBytesToTree(interim);
        interimDelay = CancellationTokenSource.CreateLinkedTokenSource(closed.Token);
        ApplyInterimStateAfterAsync(interimDelay.Token).Forget();
    }

    private async Task ApplyInterimStateAfterAsync(CancellationToken cancel)
    {
        try
        {
            await Wait.Seconds(SecondsUntilInterim, cancel);
            ApplyInterimState();
        }
        catch (OperationCanceledException)
        {
            // The next packet came first, and has applied it.
        }
    }

    private void ApplyInterimState()
    {
        if (diffFromInterimStateTree is not { } interim)
            return;
        diffFromInterimStateTree = null;
        Patch(interim);
    }

    /// <summary>What can't be read leaves the version behind, so the next packet shows a gap.</summary>
    private void Patch(JsonNode? difference)
    {
        if (difference is null)
            return;
        try
        {
            SetState(warService.FollowWar(Instance, currentWarStateTree, difference), WarDiff.Of(difference));
        }
        catch (Exception e) when (e is InvalidDataException or InvalidOperationException or ArgumentOutOfRangeException or FormatException or JsonException)
        {
            logger.LogException(e);
            ReconnectToWarTopicAsync().Forget();
        }
    }

    private void SetState(JsonNode tree, WarDiff diff)
    {
        (currentWarStateTree, CurrentWarState, WarClientDiff) = (tree, CommonUtils.Deserialize<WarClient>(tree.ToJsonString())!, diff);
        OnPropertyChanged(nameof(CurrentWarState));
        AnnounceState();
        WarClientDiff = WarDiff.Of(null);
    }

    /// <summary>Names, or the player's own house, are others than before.</summary>
    private void TellEverything()
    {
        WarClientDiff = WarDiff.DontPatch;
        AnnounceState();
        WarClientDiff = WarDiff.Of(null);
    }

    private void AnnounceState()
    {
        if (CurrentWarState is not { } state)
            return;
        var wasNight = WarDetails.State == WarPhase.FightPhase;
        WarDetails.UpdateWarClient(state, WarClientDiff);
        if (wasNight && WarDetails.State != WarPhase.FightPhase)
            warService.FetchPay();
        UpdateUtcTimeOfNextPhase(state, WarClientDiff);
        WarLateUpdate();
        // This change may be the player's own arrival: the names that tell of it would come within a minute.
        if (IsNewcomer && HasHouse && !WarClientDiff.FullUpdate && !IsWatching && looksForSelf++ < MostLooksForSelf)
            InitializeCacheDataAndCosmeticsAndLoadMapAsync().Forget();
    }

    private async Task InitializeCacheDataAndCosmeticsAndLoadMapAsync()
    {
        try
        {
            var cache = await warService.GetWarCacheAsync(Instance);
            if (IsClosed)
                return;
            if (cache is not var (cached, cosmetics))
                throw new IOException("Did not get Cache or Cosmetics on start so we need to close");
            (CachedClient, ClientCosmetics) = (cached, cosmetics);
            InitializeClusterGuildsToServerNames();
            Schedule = warService.GetWarSchedule(cached.WarMapIndex, Instance) ?? new();
            foreach (var name in new[] { nameof(MapNameKey), nameof(WarDay), nameof(WarEndUTC), nameof(EndsLater), nameof(Score), nameof(RivalName), nameof(RivalScore), nameof(RivalKey), nameof(MaxDeclarations), nameof(Standing) })
                OnPropertyChanged(name);
            WarDetails.UpdateCastlesFromCache(cached);
            WarDetails.ResetAllLocalBlocks();
            await LoadMapAsync();
            TellEverything();
        }
        catch (Exception e) when (e is not OperationCanceledException)
        {
            logger.LogException(e);
            await CloseWarUIAndDisplayPopupMessageAsync();
        }
    }
}
