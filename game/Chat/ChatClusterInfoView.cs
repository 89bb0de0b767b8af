/*
 * Tells which shards are in the player's cluster, and the region and time zone of the player's own
 * shard, all worked out once when the popup is initialized.
 */
using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;

namespace Nightlore;

/// <summary>Lists the shards that share the cluster's room.</summary>
public sealed partial class ChatClusterInfoViewModel(ShardService shardService, ClusterService clusterService, PlayerProfile player) : VisualViewModelBase
{
    [ObservableProperty] private string shardsInCluster = "";
    [ObservableProperty] private string regionKey = "";
    [ObservableProperty] private string timeZoneKey = "";

    public void Initialize()
    {
        var region = shardService.GetShardConfig(player.Shard).Region;
        // A player without a cluster gets an empty text. Below, a region named Abc gives the keys
        // AbcRegion and AbcTimeZone.
        ShardsInCluster = player.Cluster is { } cluster ? string.Join(", ", clusterService.AllShardsInCluster(cluster)) : "";
        (RegionKey, TimeZoneKey) = ($"{region}Region", $"{region}TimeZone");
    }
}

public sealed class ChatClusterInfoView : UICanvasComponentView<ChatClusterInfoViewModel>
{
    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    protected override void OnViewInitialize(object?[]? userObjects) => ViewModel.Initialize();
}
