using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// A screen that improves one character. Each press changes the screen's own copy and spends at once, in an open transaction; the training
/// service gets both when the player has had enough.
/// </summary>
public abstract partial class CharacterTrainingViewModel(
    PlayerProfile player, PlayerSave save, INLInventoryProvider inventory, IModelMultiContainerProvider catalogue, TrainingService training,
    ChibiService chibis) : VisualViewModelBase, IFollowsOwned
{
    /// <summary>True for a moment after each step.</summary>
    [ObservableProperty] private bool isTraining;

    /// <summary>The character whose small figure is on the screen.</summary>
    [ObservableProperty] private string? chibiTrained;
    private readonly LatestTask trainingStatus = new();
    private readonly UnsentWork unsent = Host.Current.Part<UnsentWork>();
    private Action<MonsterInstanceDetails>? onChange;
    private float secondsOfTraining;
    private long frameOfStep;
    private MonsterInstanceDetails? details;
    private MonsterInstanceDetails? nextDetails;

    /// <summary>A step has been taken.</summary>
    public event Action? Improved;

    /// <summary>The screen's own copy of the character.</summary>
    public MonsterInstanceDetails? Details { get => details; protected set => Show(value, NextDetails); }

    /// <summary>The character as the next step would leave it.</summary>
    public MonsterInstanceDetails? NextDetails { get => nextDetails; protected set => Show(Details, value); }

    public StatLine[] Stats { get; private set; } = StatLine.Of(null);

    /// <summary>None before there is a character, and once the server has refused a step: everything after it was built upon it.</summary>
    protected INLInventoryTransaction? Transaction { get; private set; }
    protected PlayerProfile Player => player;
    protected PlayerSave Save => save;
    protected INLInventoryProvider Inventory => inventory;
    protected TrainingService Training => training;

    /// <summary>What to announce when the character or its preview changes.</summary>
    protected abstract IEnumerable<string> ShownProperties { get; }

    /// <param name="modelType">The player's character.</param>
    /// <param name="changed">Called with the character after changes.</param>
    /// <param name="seconds">How long <see cref="IsTraining"/> holds after a step.</param>
    public void Initialize(string modelType, Action<MonsterInstanceDetails>? changed, float seconds)
    {
        (onChange, secondsOfTraining) = (changed, seconds);
        if (!inventory.TryGetMonster(modelType, out var owned))
            return;
        training.OnError += Abandon;
        Begin(modelType);
        Details = new(player.Rank, owned, catalogue, catalogue.Buffs);
        Prepare();
        ChibiTrained = chibis.GetTrainingChibi(GetType().Name) ?? modelType;
    }

    /// <summary>Shows a character that can't be changed.</summary>
    public void Initialize(MonsterInstanceDetails shown)
    {
        Details = shown.Copy();
        Prepare();
    }

    /// <summary>The player may come back with the missing items, and with a higher rank.</summary>
    public override void OnReturned()
    {
        base.OnReturned();
        if (Transaction is null)
            return;
        Details = Details!.Refresh(player.Rank);
        Prepare();
    }

    /// <summary>A step of its own has shown everything already.</summary>
    public void OnOwnedChanged()
    {
        if (Transaction is not null && Details is not null && frameOfStep != Host.Current.Time.Frame)
            Prepare();
    }

    public override void OnExited()
    {
        base.OnExited();
        training.OnError -= Abandon;
        unsent.Forget(this);
        trainingStatus.Cancel();
        chibis.ClearTrainingChibi(GetType().Name);
    }

    /// <summary>Hands over what was done so far, while the screen stays open.</summary>
    protected virtual void SendSteps() { }

    /// <summary>Prices the next step and builds its preview.</summary>
    protected abstract void Prepare();

    /// <summary>Opens what the next steps spend from.</summary>
    protected void Begin(string purpose) => Transaction = inventory.BeginTransaction($"{GetType().Name} {purpose}");

    /// <summary>The transaction belongs to the service from now on.</summary>
    protected INLInventoryTransaction HandOver()
    {
        var transaction = Transaction!;
        transaction.CreateSnapshot(Details!.Instance);
        Transaction = null;
        return transaction;
    }

    protected void GiveUp()
    {
        Transaction?.Dispose();
        Transaction = null;
    }

    /// <summary>Shows the character as the last step has left it.</summary>
    protected void ShowStep(string tag)
    {
        frameOfStep = Host.Current.Time.Frame;
        Details = Details!.Refresh();
        Transaction!.CreateSnapshot(Details.Instance);
        Prepare();
        Improved?.Invoke();
        ShowTrainingAsync(trainingStatus.Begin(default)).Forget();
        unsent.SendLater(this, SendSteps);
        training.CheckDelta(Details.Instance, tag);
    }

    protected void TellChange()
    {
        if (Details is not null)
            onChange?.Invoke(Details);
    }

    protected void PlayVoice(ChibiVoiceTiming timing)
    {
        if (Details?.SystemVoiceName is { } voice)
            chibis.PlayRandomVoiceForTimingAsync(voice, timing, this, stopExistingVoices: true).Forget();
    }

    private void Show(MonsterInstanceDetails? now, MonsterInstanceDetails? next)
    {
        (details, nextDetails) = (now, next);
        Stats = StatLine.Of(now, next);
        OnPropertyChanged(nameof(Details));
        OnPropertyChanged(nameof(NextDetails));
        OnPropertyChanged(nameof(Stats));
        foreach (var property in ShownProperties)
            OnPropertyChanged(property);
    }

    private void Abandon(string? error)
    {
        GiveUp();
        onChange = null;
        Details = Details;
    }

    private async Task ShowTrainingAsync(CancellationToken cancel)
    {
        IsTraining = true;
        await Wait.Seconds(secondsOfTraining, cancel);
        IsTraining = false;
    }
}

/// <summary>The view of such a screen: a sheet over the lower half of the training screen.</summary>
/// <remarks>User objects: the player's uid, the character, and a callback for changes; or only a character to look at.</remarks>
public abstract class CharacterTrainingView<T> : UICanvasComponentView<T> where T : CharacterTrainingViewModel
{
    [Authored] private float initialWait = 1;
    [Authored] private WiredEvent OnDidImprove = new();

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        ViewModel.Improved += OnDidImprove.Invoke;
        if (userObjects?.ElementAtOrDefault(0) is MonsterInstanceDetails shown)
            ViewModel.Initialize(shown);
        else if (GetUserStringOrDefault(userObjects, 1) is { Length: > 0 } modelType)
            ViewModel.Initialize(modelType, userObjects!.ElementAtOrDefault(2) as Action<MonsterInstanceDetails>, initialWait + 0.1f);
    }
}
