/*
 * Opens the generic house ranking on the GuildFameMidnight board, not reversed, and passes
 * maxDisplayRank along; the view model does the rest.
 */
using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Ranks the houses by the fame they earned yesterday.</summary>
public sealed class YesterdayFameRankingsView : UICanvasComponentView<GenericGuildRankingsViewModel>
{
    [Authored] private int maxDisplayRank = 20;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    protected override void OnViewInitialize(object?[]? userObjects) =>
        ViewModel.Initialize(GuildLeaderboard.GuildFameMidnight, reverse: false, maxDisplayRank);
}
