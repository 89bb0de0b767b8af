using System.Collections.ObjectModel;
using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;

namespace Nightlore;

/// <summary>Lists every character and thing in the game, owned or not, the rarest first.</summary>
public sealed partial class EncyclopediaViewModel(PlayerProfile player, IModelMultiContainerProvider catalogue) : VisualViewModelBase
{
    [ObservableProperty] private ObservableCollection<MonsterInstanceDetails> mobs = [];
    [ObservableProperty] private ObservableCollection<PostCardInstanceDetails> postCards = [];
    [ObservableProperty] private ObservableCollection<AccessoryInstanceDetails> accessories = [];
    [ObservableProperty] private ObservableCollection<SpiritInstanceDetails> spirits = [];

    public void Initialize()
    {
        var rank = player.Rank;
        Mobs = [.. catalogue.GetAll<Monster>().Reverse().Where(static x => x.Visible)
            .Select(x => new MonsterInstanceDetails(rank, new() { ModelType = x.Name, Monster = x, Awakening = Tables.MAX_AWAKENING }, catalogue))
            .OrderByDescending(static x => x.Rarity)];
        PostCards = [.. catalogue.GetAll<PostCard>().Reverse().Where(static x => x.Visible)
            .Select(x => new PostCardInstanceDetails(rank, new PostCardInstance { ModelType = x.Name, PostCard = x }, catalogue))
            .OrderByDescending(static x => x.Rarity)];
        Accessories = [.. catalogue.GetAll<Accessory>().Reverse().Where(static x => x.Visible)
            .Select(AccessoryInstanceDetails (x) => new MainAccessoryInstanceDetails(rank, null, new() { ModelType = x.Name, Accessory = x }, catalogue))
            .Concat(catalogue.GetAll<SubAccessory>().Reverse().Where(static x => x.Visible)
                .Select(x => new SubAccessoryInstanceDetails(rank, null, new() { ModelType = x.Name, SubAccessory = x }, catalogue)))
                    .OrderByDescending(static x => x.Rarity)];
        Spirits = [.. catalogue.GetAll<Spirit>().Where(static x => x.Visible)
            .Select(x => new SpiritInstanceDetails(null, new() { ModelType = x.Name, Spirit = x }, catalogue.BattleStatsProvider))
            .OrderByDescending(static x => x.Rarity)];
    }
}

public sealed class EncyclopediaView : UICanvasComponentView<EncyclopediaViewModel>
{
    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    protected override void OnViewInitialize(object?[]? userObjects) => ViewModel.Initialize();
}
