using Brindle;
using CommunityToolkit.Mvvm.Messaging;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Keeps the letters that the server told last, and the red dot as long as one waits.</summary>
[GameService]
public sealed class MailService : IGameEntryBeforeInitialization
{
    private const long SecondsBetweenChecks = 900;

    private readonly NetworkService networkService;
    private readonly IMessenger messenger;
    private long nextSyncTime;

    public MailService(NetworkService networkService, IncidentalService incidentalService, IMessenger messenger, HomeTachieService company)
    {
        (this.networkService, this.messenger) = (networkService, messenger);
        incidentalService.RegisterListener(Receive);
        company.HasMail = () => Mailbox.Count > 0;
    }

    public List<MailboxRow> Mailbox { get; set; } = [];

    public event Action? MailboxChanged;

    /// <summary>Nothing to do: being asked makes it listen before the first answer comes.</summary>
    public void OnBeforeInitialize()
    {
    }

    /// <summary>Called every few seconds at home; the server is asked every quarter of an hour.</summary>
    public void RefreshMail()
    {
        var now = CommonUtils.UnixTimeSeconds();
        if (CommonUtils.IsWaiting(nextSyncTime, now, SecondsBetweenChecks))
            return;
        nextSyncTime = now + SecondsBetweenChecks;
        networkService.Do(new PassiveMailCheckRequest()).ResponseHandling(ResponseHandling.None).FetchAsync<PassiveMailCheckResponse>().Forget();
    }

    private void Receive(GameResponse response)
    {
        if (response.Incidentals.Mailbox is not { } mailbox)
            return;
        Mailbox = mailbox;
        messenger.ShowDot(NotificationFlags.Mailbox, mailbox.Count > 0);
        MailboxChanged?.Invoke();
    }
}

/// <summary>Looks for new letters while its screen is shown.</summary>
public sealed class MailWatch : RepeatedLook
{
    [Inject] private MailService mail = null!;

    protected override void Look() => mail.RefreshMail();
}

/// <summary>How many letters wait.</summary>
public sealed class WaitingLetters : WaitingCount
{
    [Inject] private MailService mail = null!;

    protected override int Now => mail.Mailbox.Count;

    protected override void Follow(Action changed) => mail.MailboxChanged += changed;

    protected override void Leave(Action changed) => mail.MailboxChanged -= changed;
}
