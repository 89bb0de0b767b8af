/*
 * Connects the search screen's controls to its view model. One text field serves both kinds of
 * search, so the view copies text between the field and whichever of the model's two strings
 * belongs to the current kind. The shard choice and the search itself are passed on to the model.
 */
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

public enum UserSearchType
{
    Name,
    Id,
}

public sealed class UserSearchView : UICanvasComponentView<UserSearchViewModel>
{
    [Authored] private Tab nameTab = null!;
    [Authored] private TextField field = null!;
    [Inject] private IPopupFactory popups = null!;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    protected override void OnViewEnter(object?[]? userObjects) => field.Focus();

    [Wired]
    public void DoChangeSearch(Tab chosen)
    {
        ViewModel.SearchType = chosen == nameTab ? UserSearchType.Name : UserSearchType.Id;
        // Runs after SearchType is set, since IsNameSearch depends on it. Each kind gets back the
        // text last stored for it.
        field.Text = ViewModel.IsNameSearch ? ViewModel.SearchNameText : ViewModel.SearchIDText;
    }

    [Wired]
    public void SetSearchText()
    {
        if (ViewModel.IsNameSearch)
            ViewModel.SearchNameText = field.Text;
        else
            ViewModel.SearchIDText = field.Text;
    }

    [Wired]
    public async Task ChooseServer()
    {
        // Leaving either step without a result keeps the present shard.
        if (await popups.ShowPopupOnTopAsync<ServerSelectionView>() is { } selection && await selection.OverrideServerSelectionAsync() is { } server)
            ViewModel.ChangeShard(server.Shard);
    }

    [Wired]
    public void DoSearch()
    {
        // Execute doesn't check CanExecute itself, so an empty field is stopped here.
        if (ViewModel.SearchCommand.CanExecute(null))
            ViewModel.SearchCommand.Execute(null);
    }
}
