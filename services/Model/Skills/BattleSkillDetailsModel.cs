using CommunityToolkit.Mvvm.ComponentModel;

namespace Nightlore;

/// <summary>An ability or a lasting effect, as a panel explains it. Name and description are keys of texts.</summary>
public partial class BattleSkillDetailsModel : ObservableObject
{
    [ObservableProperty, NotifyPropertyChangedFor(nameof(HasSkill))] private string? name;
    [ObservableProperty] private string? description;
    [ObservableProperty] private int tu;
    [ObservableProperty] private int spirit;
    [ObservableProperty] private int teamSpirit;
    [ObservableProperty] private string? skillIcon;
    [ObservableProperty] private string? targetIcon;
    [ObservableProperty] private int targetCount;

    public bool HasSkill => !string.IsNullOrEmpty(Name);
}
