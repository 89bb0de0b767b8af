namespace Brindle;

/// <summary>What a question's "yes" does, which decides which button is golden and where the keyboard begins.</summary>
public enum QuestionKind
{
    /// <summary>"Yes" does what the player came for.</summary>
    Usual,

    /// <summary>"Yes" spends something dear or can't be undone. By keys the ring begins at the other answer, so that a quick Enter doesn't pay.</summary>
    Payment,

    /// <summary>"Yes" destroys something for good, so its button isn't golden either.</summary>
    Loss,

    /// <summary>The question often opens by mistake, so the button that changes nothing is golden.</summary>
    Mishap,
}
