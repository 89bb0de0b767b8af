/*
 * Holds the two names typed into the popup, judges them and sends them to the server. The view
 * hands its two fields over through Initialize, which must come first because ReadFields and
 * SetNamesAsync use them without a null check. ReadFields copies the trimmed texts into the bound
 * properties, and those decide whether the button can be clicked.
 */
using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

public sealed partial class TutorialNamesTextInputViewModel(
    IPopupFactory popupFactory, INetworkService networkService, AccountVariables variables, InjectableInstantiator instantiator) : EmptyViewModel
{
    private TextField userNameField = null!;
    private TextField privateNameField = null!;

    [ObservableProperty, NotifyPropertyChangedFor(nameof(CanClickButton))] private string userName = "";
    [ObservableProperty, NotifyPropertyChangedFor(nameof(CanClickButton))] private string characterName = "";
    [ObservableProperty, NotifyPropertyChangedFor(nameof(CanClickButton))] private bool isDoingRequest;
    [ObservableProperty, NotifyPropertyChangedFor(nameof(CanClickButton))] private bool isValidationSuccess;

    /// <summary>Judges the names, but keeps them to itself.</summary>
    public bool DontSubmit { get; set; }

    /// <summary>
    /// A field with only blanks counts as empty, because ReadFields trims: " Ann " becomes "Ann"
    /// and passes, while three blanks become "" and keep the button off.
    /// </summary>
    public bool CanClickButton => !IsDoingRequest && UserName.Length > 0 && CharacterName.Length > 0;

    public void Initialize(TextField userName, TextField privateName) => (userNameField, privateNameField) = (userName, privateName);

    public void ReadFields() => (UserName, CharacterName) = (userNameField.Text.Trim(), privateNameField.Text.Trim());

    /// <summary>The popup stays until both names are accepted.</summary>
    public async Task SetNamesAsync()
    {
        if (IsDoingRequest)
            return;
        // Both are checked, so that both show what is wrong.
        IsValidationSuccess = IsValid(userNameField) & IsValid(privateNameField);
        if (!IsValidationSuccess || DontSubmit)
            return;

        // The request takes the names from the properties, so they are brought up to date with the
        // fields that were just judged.
        ReadFields();
        IsDoingRequest = true;
        try
        {
            var response = await networkService.Do(new UserSettingsRequest { NewName = UserName, PrivateName = CharacterName })
                .ResponseHandling(ResponseHandling.BlockInput | ResponseHandling.ShowError).FetchAsync<UserSettingsResponse>();
            // Neither a null response nor an errored one matches the pattern. Returning here skips
            // the closing of the popup, and the finally block frees the button for another try.
            if (response is not { IsErroredOrMaintenance: false })
                return;
            // The status only moves forward: a player who is already at NameSet or beyond keeps
            // what they have.
            if (variables.TutorialStatus < TutorialStatus.NameSet)
                await variables.SetAsync(ClientVariable.TutorialStatus, ((int)TutorialStatus.NameSet).ToString());
        }
        finally
        {
            IsDoingRequest = false;
        }
        await popupFactory.ClosePopupOnTopAsync();
    }

    private bool IsValid(TextField field) => NLTextInputValidator.GetOrCreateValidator(field, instantiator)!.ValidateInputField();
}
