using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;
using CommunityToolkit.Mvvm.Input;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Opens every picker with something to choose from, and tells what came back.</summary>
[Gallery("Pickers", "Game")]
public sealed class PickersPage() : ScreenPage("Gallery/Pickers/Page", typeof(PickersPageView));

public sealed partial class PickersPageModel(IPopupFactory popupFactory, IModelMultiContainerProvider catalogue) : VisualViewModelBase
{
    private const int Rank = 40;

    /// <summary>The key of a name, or a name.</summary>
    [ObservableProperty] private string chosen = "";

    [RelayCommand]
    private void PickCharacter() => GenericCharacterSelectView.Show(popupFactory, Characters(64), x => Chosen = x.NameKey, "TrainingCharacterSelectTitle");

    [RelayCommand]
    private void PickFromMany() => GenericCharacterSelectView.Show(popupFactory, Characters(500), x => Chosen = x.NameKey);

    [RelayCommand]
    private void PickAccessory() => GenericAccessorySelectView.Show(
        popupFactory,
        new([
            .. catalogue.GetAll<Accessory>().Select((x, i) => new MainAccessoryInstanceDetails(Rank, null, new() { ModelType = x.Name, ID = x.Name, BattleStatTrackIndex = i % 4 }, catalogue)),
            .. catalogue.GetAll<SubAccessory>().Select((x, i) => new SubAccessoryInstanceDetails(Rank, null, new() { ModelType = x.Name, ID = x.Name, BattleStatTrackIndex = i % 4 }, catalogue)),
        ]),
        x => Chosen = x.NameKey);

    [RelayCommand]
    private void PickPostCard()
    {
        var owner = Characters(1)[0];
        GenericPostCardSelectView.Show(popupFactory, owner, catalogue.GetAll<PostCard>().Select((x, i) =>
            new PostCardInstanceDetails(Rank, owner, new PostCardInstance { ModelType = x.Name, Awakening = i % 5 }, catalogue)), x => Chosen = x.NameKey);
    }

    [RelayCommand]
    private void PickSpirit() => GenericSpiritSelectView.Show(
        popupFactory,
        new([.. catalogue.GetAll<Spirit>().Select(x => new SpiritInstanceDetails(null, new() { ModelType = x.Name, ID = x.Name, Spirit = x }, catalogue.BattleStatsProvider))]),
        x => Chosen = x.NameKey);

    [RelayCommand]
    private void PickGem() => GenericGemsSelectView.Show(
        popupFactory, new([.. catalogue.GetAll<Gem>()]), 0, (x, _) => Chosen = x.NameKey, new HashSet<string> { catalogue.GetAll<Gem>().First().FamilyName });

    [RelayCommand]
    private void PickFromSnapshot() => GenericCharacterThumbnailSelectView.Show(
        popupFactory, [.. People().Select((x, i) => new MonsterSnapshotDetails(new() { Type = x.Name, Awk = i % 5 }, x))], x => Chosen = x.Monster.NameKey);

    private IEnumerable<Monster> People() => catalogue.GetAll<Monster>().Where(static x => x is { Visible: true, CharacterName.Length: > 0 });

    private List<MonsterInstanceDetails> Characters(int count)
    {
        Monster[] people = [.. People()];
        return [.. Enumerable.Range(0, count).Select(i => new MonsterInstanceDetails(
            Rank, new() { ModelType = people[i % people.Length].Name, Xp = Tables.CharXpAtLevel(1 + i * 37 % 60), LimitBreak = 2, Awakening = i % 5 }, catalogue)
        {
            SelectionError = i % 9 == 4 ? "AlreadyInCamp" : null,
            AllowErrorBypass = true,
        })];
    }
}

public sealed class PickersPageView : UICanvasView<PickersPageModel>
{
    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;
}
