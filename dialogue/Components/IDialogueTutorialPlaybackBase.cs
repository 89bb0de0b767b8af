namespace Nightlore;

/// <summary>Takes part in tutorials alone: it stands on a screen of the game, which a tutorial reaches on its way.</summary>
public interface IDialogueTutorialPlaybackBase : IDialoguePlaybackBase;
