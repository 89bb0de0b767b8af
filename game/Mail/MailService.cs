using Brindle;
using CommunityToolkit.Mvvm.Messaging;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Keeps the latest list of letters, and the red dot while it isn't empty.</summary>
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

    /// <summary>Empty on purpose: the service listens from its construction on, and this makes the container construct it early.</summary>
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

/// <summary>Asks for new letters while its screen is shown.</summary>
public sealed class MailWatch : RepeatedLook
{
    [Inject] private MailService mail = null!;

    protected override void Look() => mail.RefreshMail();
}

/// <summary>The number of letters.</summary>
public sealed class WaitingLetters : WaitingCount
{
    [Inject] private MailService mail = null!;

    protected override int Now => mail.Mailbox.Count;

    protected override void Follow(Action changed) => mail.MailboxChanged += changed;

    protected override void Leave(Action changed) => mail.MailboxChanged -= changed;
}
