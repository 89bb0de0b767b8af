namespace Brindle;

/// <summary>Makes tooltips in the game's one look.</summary>
public interface ITooltipFactory
{
    UICanvasTooltip InstantiateTooltip();
}
