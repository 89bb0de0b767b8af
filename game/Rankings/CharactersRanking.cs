using Brindle;
using Brindle.Battle;

namespace Nightlore;

/// <remarks>User object: the character.</remarks>
public sealed class CharactersRanking : UICanvasComponentView<CharactersRankingViewModel>
{
    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        base.OnViewInitialize(userObjects);
        ViewModel.Initialize(GetUserObjectOrDefault<Monster>(userObjects, 0)
            ?? throw new ArgumentException("Open this ranking with the character that it is about."));
    }
}
