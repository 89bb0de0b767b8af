namespace Brindle;

/// <summary>Creates tooltips in the game's style.</summary>
public interface ITooltipFactory
{
    UICanvasTooltip InstantiateTooltip();
}
