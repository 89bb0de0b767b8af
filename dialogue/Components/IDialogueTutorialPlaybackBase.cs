namespace Nightlore;

/// <summary>A part of a screen that takes part only in tutorials, when they reach its screen.</summary>
public interface IDialogueTutorialPlaybackBase : IDialoguePlaybackBase;
