namespace Nightlore;

/// <summary>The stories: without their screens they would go on by themselves.</summary>
public interface IEndsBeforeRestart
{
    void EndAll();
}
