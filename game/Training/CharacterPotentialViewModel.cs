using Brindle;
using Brindle.Battle;
using Duskmere;

namespace Nightlore;

/// <summary>Potential for cocoa, in four classes. What a held button gathers is one request.</summary>
public sealed partial class CharacterPotentialViewModel(
    PlayerProfile player, PlayerSave save, INLInventoryProvider inventory, IModelMultiContainerProvider catalogue,
    TrainingService training, ChibiService chibis,
    PopupFactory popupFactory, ITimeService time)
    : CharacterTrainingViewModel(player, save, inventory, catalogue, training, chibis)
{
    private (PotentialTrainingClass Class, int Steps) pending;
    private PotentialTrainingClass? lastSubmittedPotential;
    private bool isAsking;

    /// <summary>By <see cref="PotentialTrainingClass"/>.</summary>
    public PotentialClass[] Classes { get; private set; } = [];
    public long CurrentPotential => Details?.Potential ?? 0;

    /// <summary>The last step may go a little beyond the limit.</summary>
    public long ShownPotential => Math.Min(CurrentPotential, MaxPotential);
    public long MaxPotential => Details?.CurrentMaxPotential ?? 0;
    public float PotentialProgress => MaxPotential == 0 ? 0 : Math.Min((float)CurrentPotential / MaxPotential, 1);
    public bool IsAtCurrentMaxPotential => Details is { IsAtCurrentMaxPotential: true };

    public string FullKey => Player.IsAtMaxPlayerRank ? "TrainingPotentialDone" : "TrainingPotentialFull";

    protected override IEnumerable<string> ShownProperties =>
        [nameof(Classes), nameof(CurrentPotential), nameof(ShownPotential), nameof(MaxPotential), nameof(PotentialProgress), nameof(IsAtCurrentMaxPotential)];

    /// <summary>One step, shown at once and sent with <see cref="SubmitPotential"/>.</summary>
    public bool AddPotential(PotentialTrainingClass trainingClass)
    {
        if (Find(trainingClass) is not { CanTrain: true } chosen)
            return false;
        // A request names one class.
        if (pending.Steps > 0 && pending.Class != trainingClass)
            SubmitPotential();
        if (!Transaction!.Consume(chosen.Cost))
            return false;
        var tag = trainingClass + "Potential";
        Training.CheckDelta(Details!.Instance, tag);
        pending = (trainingClass, pending.Steps + 1);
        Details.Potential += chosen.Gain;
        ShowStep(tag);
        return true;
    }

    /// <summary>The best class takes stones, so the player is asked first: one question at a time.</summary>
    public async Task<bool> PotentialClassSAsync()
    {
        if (isAsking || Find(PotentialTrainingClass.S) is not { CanTrain: true })
            return false;
        isAsking = true;
        try
        {
            return await popupFactory.ShowSkippableConfirmationPopupOnTopAsync(
                Save, "HidePotentialSConfirmationUntilUTX", 1, "UI/PotentialClassSCofirmationTitle", "UI/PotentialClassSCofirmationMessage",
                "UI/PotentialClassSCofirmationConfirm", "UI/PotentialClassSCofirmationCancel", nowUTX: time.NowUTX, kind: QuestionKind.Payment)
                    && AddPotential(PotentialTrainingClass.S);
        }
        finally
        {
            isAsking = false;
        }
    }

    public void SubmitPotential()
    {
        if (pending.Steps == 0 || Transaction is null)
            return;
        var (trainingClass, steps) = pending;
        pending = default;
        Training.AddRequest<ImproveCharacterPotentialRequest, ImproveResponse>(
            new() { Character = Details!.ModelType, TrainingClass = trainingClass, PotentialToAdd = steps }, HandOver());
        if (lastSubmittedPotential is { } last && last != trainingClass)
            Training.StopWatchingDelta(Details);
        lastSubmittedPotential = trainingClass;
        Begin(Details.ModelType);
        TellChange();
        PlayVoice(IsAtCurrentMaxPotential && Player.IsAtMaxPlayerRank ? ChibiVoiceTiming.PotentialUpMax : ChibiVoiceTiming.PotentialUp);
    }

    /// <summary>Steps of a hold that was never let go are forgotten, and so is their price.</summary>
    public void Close() => GiveUp();

    public void BlockNotificationBubbles(bool block) => Training.BlockNotificationBubbles = block;

    protected override void Prepare()
    {
        if (Details is null)
            return;
        Classes = [.. Enum.GetValues<PotentialTrainingClass>().Order().Select(Price)];
        OnPropertyChanged(nameof(Classes));
    }

    private PotentialClass? Find(PotentialTrainingClass trainingClass) => Transaction is null ? null : Array.Find(Classes, x => x.Class == trainingClass);

    private PotentialClass Price(PotentialTrainingClass trainingClass)
    {
        var price = Tables.CostToImproveCharacterPotential(new() { Character = Details!.ModelType, TrainingClass = trainingClass });
        var cost = Tables.GetPotentialImproveItem(trainingClass) is { } drink
            ? CurrencyCost.ImproveItems(price.ImproveItems, Inventory, drink)
            : CurrencyCost.FStones(price.Currency, Inventory);
        var gain = Tables.PotentialToGain(Details.Potential, Details.CurrentMaxPotential, trainingClass);
        var ease = trainingClass switch
        {
            PotentialTrainingClass.C => (Ease)Training.EaseClassC(Details),
            PotentialTrainingClass.B => (Ease)Training.EaseClassB(Details),
            PotentialTrainingClass.A => (Ease)Training.EaseClassA(Details),
            _ => Ease.PotentialNormal,
        };
        return new(trainingClass, cost, gain, ease.ToString(),
            gain > 0 && !Details.IsAtCurrentMaxPotential && Transaction is not null && cost.Cost > 0 && Inventory.CanConsume(cost));
    }
}
