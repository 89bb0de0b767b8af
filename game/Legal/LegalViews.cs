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

    public static void Show(IPopupFactory popupFactory, string document) => popupFactory.ShowPinnedPopupAsync<LegalDocumentView>(document).Forget();

    protected override void OnViewInitialize(object?[]? userObjects) => ViewModel.Initialize(GetUserStringOrDefault(userObjects, 0) ?? LegalDocuments.TermsOfService);
}

public sealed class TermsOfServiceViewModel : VisualViewModelBase;

/// <summary>Asks a newcomer to agree to the terms. There is no way around it but to leave.</summary>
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
    public void OpenTermsOfService() => LegalDocumentView.Show(popups, LegalDocuments.TermsOfService);

    [Wired]
    public void OpenPrivacyPolicy() => LegalDocumentView.Show(popups, LegalDocuments.PrivacyPolicy);

    [Wired]
    public Task Accept()
    {
        isAccepted = true;
        return popups.CloseThisPopupAsync(this);
    }
}

public sealed class LegalInfoViewModel : VisualViewModelBase;

/// <summary>Leads to everything that must stand somewhere.</summary>
public sealed class LegalInfoView : UICanvasComponentView<LegalInfoViewModel>
{
    [Inject] private IPopupFactory popups = null!;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    [Wired]
    public void OpenUrlTermsOfService() => LegalDocumentView.Show(popups, LegalDocuments.TermsOfService);

    [Wired]
    public void OpenUrlPrivacyPolicy() => LegalDocumentView.Show(popups, LegalDocuments.PrivacyPolicy);

    [Wired]
    public void OpenUrlLicense() => LegalDocumentView.Show(popups, LegalDocuments.License);

    [Wired]
    public void OpenUrlCredits() => LegalDocumentView.Show(popups, LegalDocuments.Credits);
}

public sealed partial class SupportViewModel(PlayerProfile player, ShardService shards) : VisualViewModelBase
{
    [ObservableProperty] private bool isCopied;

    /// <summary>What helps to find an account. The restore code, which opens it, is nobody's business.</summary>
    public string Details => string.Join(
        Environment.NewLine, $"Username: {player.CustomName}", $"Server: {shards.ShardName(player.Shard)}", $"Number: {player.Uid}", $"Version: {Host.Current.Part<ApplicationInfo>().Version}");
}

/// <summary>For whoever asks somebody else for help.</summary>
public sealed class SupportView : UICanvasComponentView<SupportViewModel>
{
    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    [Wired]
    public void CopySupportInfoToClipBoard()
    {
        Host.Part<Clipboard>().Text = ViewModel.Details;
        ViewModel.IsCopied = true;
    }
}
