/*
 * Raises a character's awakening step by step on the client, and sends the steps together. Each
 * DoAwakening takes the tokens from the open transaction, raises the shown character and counts
 * the step. Commit turns the count into a single request, hands the transaction over, and either
 * stops or begins anew for the same character. Prepare works out the preview and the price of the
 * next step.
 */
using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;

namespace Nightlore;

/// <summary>Awakenings for the character's own tokens. Those that follow each other are one request.</summary>
public sealed partial class CharacterAwakeningViewModel(
    PlayerProfile player, PlayerSave save, INLInventoryProvider inventory, IModelMultiContainerProvider catalogue,
    TrainingService training, ChibiService chibis)
    : CharacterTrainingViewModel(player, save, inventory, catalogue, training, chibis)
{
    private const string Tag = "Awakening";

    [ObservableProperty, NotifyPropertyChangedFor(nameof(CanImproveAwakening))] private CurrencyCost? awkTokens;
    /// <summary>
    /// Steps already shown to the player but not yet sent. Commit sets it back to zero.
    /// </summary>
    private int awakeningsToAdd;

    public int CurrentLevel => Details?.Level ?? 0;
    public int MaxLevel => Details?.CurrentMaxLevel ?? 0;
    public int CurrentAwakening => Details?.Awakening ?? 0;
    public int NextAwakening => NextDetails?.Awakening ?? 0;
    public bool IsFullyAwake => Details is { IsFullyAwake: true };
    public float BattleBonusPercent => Details?.AwakeningScalarPercent ?? 0;
    public float NextBattleBonusPercent => NextDetails?.AwakeningScalarPercent ?? 0;
    /// <summary>
    /// The cost must be known, above all not 0, and affordable, and a transaction must be open to
    /// take it from.
    /// </summary>
    public bool CanImproveAwakening => Transaction is not null && Details is { CanAwake: true } && AwkTokens is { Cost: not 0, CanConsume: true };

    public TrainingSkillDetailsModel? UniqueSkill => Details?.UniqueSkill;

    /// <summary>What the character can do only when it is as awake as the next step makes it.</summary>
    public TrainingSkillDetailsModel? SelectedUniqueSkill => (NextDetails ?? Details)?.UniqueSkill;
    public bool HasUniqueSkill => Details is { HasUniqueSkill: true };

    protected override IEnumerable<string> ShownProperties =>
    [
        nameof(CurrentLevel), nameof(MaxLevel), nameof(CurrentAwakening), nameof(NextAwakening), nameof(IsFullyAwake),
        nameof(BattleBonusPercent), nameof(NextBattleBonusPercent),
        nameof(CanImproveAwakening), nameof(UniqueSkill), nameof(SelectedUniqueSkill), nameof(HasUniqueSkill),
    ];

    public void DoAwakening()
    {
        // Consume comes last, so tokens are taken only when the step is allowed. If it fails,
        // nothing has changed yet.
        if (!CanImproveAwakening || !Transaction!.Consume(AwkTokens!))
            return;
        Training.CheckDelta(Details!.Instance, Tag);
        awakeningsToAdd++;
        Details.Awakening++;
        ShowStep(Tag);
        TellChange();
        // Read after the increase, so the step that reaches the top gets the special voice.
        PlayVoice(IsFullyAwake ? ChibiVoiceTiming.AwakenMax : ChibiVoiceTiming.Awaken);
    }

    /// <param name="onExit">Nothing follows.</param>
    public void Commit(bool onExit)
    {
        if (awakeningsToAdd > 0 && Transaction is not null)
        {
            // Three presses in a row become one request with AwkToAdd = 3.
            Training.AddRequest<ImproveCharacterRequest, ImproveResponse>(new() { Character = Details!.ModelType, AwkToAdd = awakeningsToAdd }, HandOver());
            awakeningsToAdd = 0;
            if (onExit)
                Training.StopWatchingDelta();
            else
                Begin(Details.ModelType);
        }
        else if (onExit)
        {
            // With no steps pending there is nothing to send on leaving. Without onExit this case
            // does nothing, and the transaction stays open.
            GiveUp();
        }
    }

    protected override void SendSteps() => Commit(onExit: false);

    protected override void Prepare()
    {
        if (Details is null)
            return;
        // A copy, so that the preview doesn't raise the real character.
        var next = Details.Copy();
        // At the maximum the preview equals the current state.
        next.Awakening = Math.Min(next.Awakening + 1, Tables.MAX_AWAKENING);
        NextDetails = next;
        // Priced for one step only, as each press pays for itself. A character that can't awake
        // gets a default cost instead of a lookup.
        var cost = Details.CanAwake ? Tables.CostToImproveCharacter(Details.Instance, new() { AwkToAdd = 1 }) : new();
        AwkTokens = CurrencyCost.AwkToken(cost.AwkTokens, Inventory, Details.ModelType);
    }
}
