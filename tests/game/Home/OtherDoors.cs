using Nightlore.Engine;

namespace Nightlore.Tests;

internal static class OtherDoors
{
    /// <summary>From home to what lies behind "More".</summary>
    public static void ClickDoor(this GalleryScene home, string name)
    {
        home.Click("News/More");
        home.Run(0.5);
        home.Click($"Doors/{name}");
    }
}
