using Xunit;

namespace Nightlore.Tests.Kit;

public sealed class BoundWidgetsTests
{
    [Fact]
    public void Pictures_times_and_amounts_follow_the_view_model()
    {
        using var page = new KitScene("Bound widgets");
        page.SavePicture("widgets-1");
        page.Scene.Click("Next");
        page.Scene.Run(1);
        page.SavePicture("widgets-2");
        Assert.Empty(page.Complaints);
    }
}
