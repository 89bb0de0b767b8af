/*
 * Registers a gallery page and fills it with one cell for each move whose name contains an
 * underscore. Each cell starts paused, and its button toggles the figure's speed between 0 and 1.
 */
using Nightlore.Engine;

namespace Brindle;

/// <summary>Shows all moves of small people and cats side by side. A click starts or stops a move.</summary>
[Gallery("Small figures", "Foundation")]
public sealed class SmallFiguresPage() : TemplatePage("Gallery/SmallFigures");

public sealed class SmallFiguresPageView : Component
{
    [Authored] private FigureMoves moves = null!;
    [Authored] private List<Skeleton> figures = [];
    [Authored] private SceneObject cell = null!;

    protected override void OnCreated()
    {
        var shown = 0;
        foreach (var move in moves.Names.Where(static x => x.Contains('_')))
        {
            var copy = ObjectCopier.Copy(cell, Transform);
            // The moves and skeleton are set before Play, which needs them. Figures are handed out
            // in turn.
            var figure = copy.GetComponentInChildren<SkeletonAnimation>()!;
            (figure.Moves, figure.Skeleton) = (moves, figures[shown++ % figures.Count]);
            figure.Play(move, loops: true);
            // Advances to 40 percent of the move, so a paused figure shows a pose from within it.
            figure.Player.Update(figure.Current.Length * 0.4f);
            figure.Speed = 0;
            copy.GetComponent<Button>()!.OnClick.AddListener(() => figure.Speed = 1 - figure.Speed);
            copy.GetComponentInChildren<Label>()!.Text = move;
        }
    }
}
