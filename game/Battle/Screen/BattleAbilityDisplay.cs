using System.Globalization;
using Brindle;
using Brindle.Battle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The keys of the texts that describe what is being done.</summary>
public sealed record BattleAbilityActivatedSkillViewModel(string SkillName, string SkillDescription);

/// <summary>Tells who does what at this moment.</summary>
public sealed class BattleAbilityDisplay : ObservableComponent
{
    private const float FadeSeconds = 0.2f;

    [Authored] private Label spiritLabel = null!;
    [Authored] private CanvasGroup group = null!;

    public BattleAbilityActivatedSkillViewModel? ActivatedSkill { get; private set => SetProperty(ref field, value); }
    public Monster? ActiveMonster { get; private set => SetProperty(ref field, value); }

    /// <summary>Takes the hit in a friend's place.</summary>
    public Monster? Guard
    {
        get;
        private set
        {
            if (SetProperty(ref field, value))
                OnPropertyChanged(nameof(HasGuard));
        }
    }

    public bool HasGuard => Guard is not null;
    public Monster? Guarded { get; private set => SetProperty(ref field, value); }

    public void SetActiveAbility(BattleMonsterInstance user, Ability ability, Monster? guard = null, Monster? guarded = null)
    {
        (Guard, Guarded) = (guard, guarded);
        ActiveMonster = user.Mi?.Monster;
        ActivatedSkill = new(ability.NameKey, ability.SelectedKey ?? ability.DescriptionKey);
        Fade(1);
    }

    /// <summary>The text stays until it can't be seen any more.</summary>
    public void ClearActiveAbility() => Fade(0);

    public void UpdateSpirit(int amount) => spiritLabel.Text = amount.ToString(CultureInfo.InvariantCulture);

    public void Hide() => group.Alpha = 0;

    private void Fade(float alpha)
    {
        Tween.CancelAll(group.SceneObject);
        Tween.Alpha(group, alpha, FadeSeconds);
    }
}
