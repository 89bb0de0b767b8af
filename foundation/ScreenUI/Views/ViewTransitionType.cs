namespace Brindle;

/// <summary>The animation with which a view opens and closes.</summary>
public enum ViewTransitionType
{
    None = 0,
    ContainerTransform = 1,
    FadeThrough = 2,
    Fade = 3,
    SharedAxisXLeft = 4,
    SharedAxisXRight = 5,
    SharedAxisYUp = 6,
    SharedAxisYDown = 7,
    SharedAxisZForward = 8,
    SharedAxisZBackward = 9,
    SimpleFade = 10,
}
