using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;
using CommunityToolkit.Mvvm.Input;

namespace Nightlore;

/// <summary>The sets that the character's equipment belongs to.</summary>
public sealed partial class TrainingViewModel
{
    [ObservableProperty, NotifyPropertyChangedFor(nameof(HasSets))] private List<SetModel> setModels = [];

    public bool HasSets => SetModels.Count > 0;
    public object?[] SetOne_UserObjects => [SetModels.ElementAtOrDefault(0)];
    public object?[] SetTwo_UserObjects => [SetModels.ElementAtOrDefault(1)];
    public object?[] SetThree_UserObjects => [SetModels.ElementAtOrDefault(2)];
    public object?[] SetFour_UserObjects => [SetModels.ElementAtOrDefault(3)];

    /// <summary>The best set first.</summary>
    public void BuildSets()
    {
        var character = details!.Instance;
        CommonEquipable?[] worn = [character.PostCard, character.MainAccessory, character.SubAccessories?.ElementAtOrDefault(0),
            character.SubAccessories?.ElementAtOrDefault(1)];
        details.CacheAllSingletonsIfNeeded();
        var names = worn.OfType<CommonEquipable>().Select(x => x.GetSetName(modelsProvider.BattleStatsProvider)).ToArray();
        SetModels = [.. modelsProvider.BattleStatsProvider.GetSetsList().AsEnumerable().Reverse()
            .Select(set => new SetModel(set, names.Count(x => x == set))).Where(static x => x.Count > 0)];
    }

    [RelayCommand]
    private void ShowSet(int index)
    {
        if (SetModels.ElementAtOrDefault(index) is { } set)
            navigation.Navigate("SetBonusInfo", [set]);
    }
}
