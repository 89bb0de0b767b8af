using Nightlore.Engine;

namespace Nightlore.Tests;

internal static class OtherDoors
{
    /// <summary>Goes from the home screen through "More" to one of its screens.</summary>
    public static void ClickDoor(this GalleryScene home, string name)
    {
        home.Click("News/More");
        home.Run(0.5);
        home.Click($"Doors/{name}");
    }
}
