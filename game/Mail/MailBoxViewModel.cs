using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using CommunityToolkit.Mvvm.Input;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>All letters, with the newest open. One button claims all presents.</summary>
public sealed partial class MailBoxViewModel(
    INetworkService networkService, IncidentalService incidentalService, IPopupFactory popupFactory, MailService mailService)
    : VisualViewModelBase
{
    /// <summary>Most items in the letters of one request, so that its answer stays small.</summary>
    public const int BatchItemsLimit = 50;

    private const int MostSeen = 8;

    [ObservableProperty, NotifyPropertyChangedFor(nameof(IsEmpty), nameof(HasLetters), nameof(Waiting), nameof(Opened), nameof(Others), nameof(HasOthers))]
    private List<MailboxRow>? mailBox;

    /// <summary>The open letter; null for the newest.</summary>
    [ObservableProperty, NotifyPropertyChangedFor(nameof(Opened), nameof(Others))] private MailboxRow? chosen;

    /// <summary>Presents are being claimed, and the letters fold.</summary>
    [ObservableProperty] private bool isTaking;

    public bool IsEmpty => MailBox is { Count: 0 };
    public bool HasLetters => MailBox is { Count: > 0 };
    public int Waiting => mailService.Mailbox.Count;
    public ListModel<MailboxRow> Opened => OpenLetter is { } open ? [open] : [];
    public ListModel<MailboxRow> Others => [.. MailBox?.Where(x => x != OpenLetter) ?? []];
    public bool HasOthers => MailBox is { Count: > 1 };

    private MailboxRow? OpenLetter => MailBox?.Find(x => x.Id == Chosen?.Id) ?? MailBox?.FirstOrDefault();

    /// <summary>Loads the letters before the screen opens.</summary>
    public override void OnViewModelConstructorFinished()
    {
        base.OnViewModelConstructorFinished();
        ReadMailbox();
    }

    public override void OnEntered()
    {
        base.OnEntered();
        incidentalService.RegisterListener(Receive);
        ReadMailbox();
    }

    public override void OnExited()
    {
        base.OnExited();
        incidentalService.UnregisterListener(Receive);
    }

    [RelayCommand]
    private void Open(int row) => Chosen = Others[row];

    /// <summary>Claims all presents in batches. The letters of a failed batch stay.</summary>
    [RelayCommand(CanExecute = nameof(CanClaimAll))]
    private async Task ClaimAllAsync()
    {
        var (claimed, batches) = (new List<MailboxRow>(), BatchesOf(mailService.Mailbox));
        IsTaking = true;
        try
        {
            await Wait.Seconds(FoldLetters.SecondsToFold + Math.Min(Waiting, MostSeen) * FoldLetters.SecondsForEach);
            foreach (var batch in batches)
            {
                if (await networkService.Do(new MailboxRequest { MailIDs = [.. batch.Select(static x => x.Id)] }).FetchGoodAsync<MailboxResponse>() is not null)
                    claimed.AddRange(batch);
            }
        }
        finally
        {
            IsTaking = false;
        }
        if (claimed.Exists(static x => x.Payout?.CountAllItems > 0))
            RewardsLootView.Show(popupFactory, [.. claimed.Select(static x => x.Payout)]);
    }

    private bool CanClaimAll() => mailService.Mailbox.Count > 0;

    public static List<List<MailboxRow>> BatchesOf(IEnumerable<MailboxRow> letters)
    {
        var batches = new List<List<MailboxRow>>();
        var things = 0;
        foreach (var letter in letters)
        {
            var count = letter.Payout?.CountAllItems ?? 0;
            if (batches.Count == 0 || things + count >= BatchItemsLimit)
            {
                batches.Add([]);
                things = 0;
            }
            batches[^1].Add(letter);
            things += count;
        }
        return batches;
    }

    private void ReadMailbox()
    {
        mailService.Mailbox.Sort(static (a, b) => b.Utx.CompareTo(a.Utx));
        MailBox = mailService.Mailbox;
    }

    private void Receive(GameResponse response)
    {
        if (response.Incidentals.Mailbox is not { } mailbox)
            return;
        MailBox = mailbox;
        ClaimAllCommand.NotifyCanExecuteChanged();
    }
}
