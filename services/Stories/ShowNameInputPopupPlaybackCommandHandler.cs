using System.Collections;
using Nightlore.Engine;

namespace Nightlore;

public sealed class ShowNameInputPopupPlaybackCommandHandler(
    ShowNameInputPopupCommandKey key, PlayerProfile player, AccountVariables variables) : PlaybackCommandHandlerBase(key)
{
    public override bool RunCommand(DialogueCommand command, out Routine? routine)
    {
        routine = variables.CanShowName() ? Presenter.StartRoutine(AskRoutine()) : null;
        return true;
    }

    /// <summary>Waits for the names of a player who has none yet; the story calls the player by them from then on.</summary>
    public static async Task AskAsync(DialogueScriptPresenterBase presenter, PlayerProfile player, AccountVariables variables)
    {
        if (!variables.CanShowName())
            return;
        await TutorialNamesTextInputView.AskAsync(presenter.PopupFactory);
        if (!presenter.Disposed)
            UseName(presenter, player);
    }

    /// <summary>Scripts find the player's name under this name.</summary>
    public static void UseName(DialogueScriptPresenterBase presenter, PlayerProfile player) =>
        presenter.VariableStorage.SetValue(DialogueVariableStorage.PLAYER_NAME_KEY, player.PrivateName ?? "");

    private IEnumerator AskRoutine()
    {
        Presenter.BlockContinue(this);
        try
        {
            yield return AskAsync(Presenter, player, variables);
        }
        finally
        {
            Presenter.UnBlockContinue(this);
        }
    }
}
