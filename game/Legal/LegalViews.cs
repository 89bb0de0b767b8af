using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using Nightlore.Engine;

namespace Nightlore;

public sealed partial class LegalDocumentViewModel(ILocalization localization) : VisualViewModelBase
{
    [ObservableProperty] private string titleKey = "";
    [ObservableProperty] private string text = "";

    public void Initialize(string document) => (TitleKey, Text) = ($"Legal{document}", LegalDocuments.Read(document, localization.GetSelectedLocaleCode()));
}

/// <summary>One text to read.</summary>
/// <remarks>User objects: its name among <see cref="LegalDocuments"/>.</remarks>
public sealed class LegalDocumentView : UICanvasComponentView<LegalDocumentViewModel>
{
    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    protected override void OnViewInitialize(object?[]? userObjects) =>
        ViewModel.Initialize(GetUserStringOrDefault(userObjects, 0) ?? LegalDocuments.TermsOfService);
}

public sealed class TermsOfServiceViewModel(ILocalization localization, IPopupFactory popups) : LegalInfoViewModel(localization, popups);

/// <summary>Asks a new player to accept the terms. The only other way is to leave the game.</summary>
public sealed class TermsOfServiceView : UICanvasComponentView<TermsOfServiceViewModel>
{
    [Inject] private IPopupFactory popups = null!;
    private bool isAccepted;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    public override bool PreventGlobalBackInput() => true;

    /// <summary>False when the popup went away without an answer.</summary>
    public async Task<bool> WaitForAnswerAsync()
    {
        await WaitForExitAsync();
        return isAccepted;
    }

    [Wired]
    public void OpenTermsOfService() => ViewModel.Open(LegalDocuments.TermsOfService);

    [Wired]
    public void OpenPrivacyPolicy() => ViewModel.Open(LegalDocuments.PrivacyPolicy);

    [Wired]
    public Task Accept()
    {
        isAccepted = true;
        return popups.CloseThisPopupAsync(this);
    }
}

public class LegalInfoViewModel(ILocalization localization, IPopupFactory popups) : VisualViewModelBase
{
    /// <summary>Opens the document's web page. Where none is configured, the text opens in the game.</summary>
    public void Open(string document)
    {
        if (Contacts.Read().LegalDocumentFor(document, localization.GetSelectedLocaleCode()) is { Length: > 0 } page)
            Contacts.Open(page);
        else
            popups.ShowPinnedPopupAsync<LegalDocumentView>(document).Forget();
    }
}

/// <summary>Buttons for terms, privacy, licence and credits.</summary>
public sealed class LegalInfoView : UICanvasComponentView<LegalInfoViewModel>
{
    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    [Wired]
    public void OpenUrlTermsOfService() => ViewModel.Open(LegalDocuments.TermsOfService);

    [Wired]
    public void OpenUrlPrivacyPolicy() => ViewModel.Open(LegalDocuments.PrivacyPolicy);

    [Wired]
    public void OpenUrlLicense() => ViewModel.Open(LegalDocuments.License);

    [Wired]
    public void OpenUrlCredits() => ViewModel.Open(LegalDocuments.Credits);
}

public sealed partial class SupportViewModel(PlayerProfile player, ShardService shards, ILocalization localization) : VisualViewModelBase
{
    private readonly Contacts contacts = Contacts.Read();

    [ObservableProperty] private bool isCopied;

    [ObservableProperty] private bool isEmailCopied;

    public string Email => contacts.Email;
    public bool HasEmail => Email.Length > 0;
    public bool HasSocialProfile => contacts.SocialProfileFor(localization.GetSelectedLocaleCode()).Length > 0;

    /// <summary>Details that help support to find the account. The restore code isn't among them, since it opens the account.</summary>
    public string Details => string.Join(
        Environment.NewLine, $"Username: {player.CustomName}", $"Server: {shards.ShardName(player.Shard)}", $"Number: {player.Uid}",
        $"Version: {Host.Current.Part<ApplicationInfo>().Version}");
}

/// <summary>Contact address and account details for a request to support.</summary>
public sealed class SupportView : UICanvasComponentView<SupportViewModel>
{
    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    [Wired]
    public void CopySupportInfoToClipBoard()
    {
        Host.Part<Clipboard>().Text = ViewModel.Details;
        ViewModel.IsCopied = true;
    }

    [Wired]
    public void CopyEmailToClipBoard()
    {
        Host.Part<Clipboard>().Text = ViewModel.Email;
        ViewModel.IsEmailCopied = true;
    }
}
