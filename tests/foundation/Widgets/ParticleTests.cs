using Brindle;
using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests.Widgets;

public sealed class ParticleTests
{
    [Fact]
    public void Every_rocket_is_a_copy_that_goes_when_it_is_burnt_out()
    {
        using var scene = WidgetScene.Open("Particles");
        List<ParticleSystem> Rockets() =>
            scene.Object("Stage").GetComponentsInChildren<ParticleSystem>().FindAll(x => x.Name == "Burst" && x.SceneObject.ActiveInHierarchy);
        Assert.Empty(Rockets());
        scene.Click("Light");
        scene.Run(0.4);
        scene.Keep("particles");
        scene.Click("Light");
        scene.Run(0.1);
        Assert.Equal(2, Rockets().Count);
        Assert.All(Rockets(), x => Assert.InRange(x.ParticleCount, 60, 140));
        scene.Run(2.5);
        Assert.Empty(Rockets());
    }

    [Fact]
    public void Particles_stop_pause_and_end_as_told()
    {
        using var host = new Host();
        var system = ObjectCopier.Copy(host.Part<TemplateLibrary>().Parse("""
            <object><ParticleSystem rate="60" life="0.5" stopAction="Deactivate"/><UIParticleAnimationEvent/></object>
            """), null).GetComponent<ParticleSystem>()!;
        var commands = system.GetComponent<UIParticleAnimationEvent>()!;
        host.Run(1);
        Assert.InRange(system.ParticleCount, 28, 31);

        commands.Pause();
        var (count, time) = (system.ParticleCount, system.Time);
        host.Run(1);
        Assert.Equal((count, time), (system.ParticleCount, system.Time));
        commands.Play();
        host.Run(0.1);
        Assert.True(system.IsEmitting);

        commands.Stop();
        host.Run(0.3);
        Assert.InRange(system.ParticleCount, 8, 15);
        host.Run(0.3);
        Assert.False(system.SceneObject.ActiveSelf);
    }

    [Fact]
    public void The_original_itself_can_be_played_again_and_stopped()
    {
        using var host = new Host();
        var root = ObjectCopier.Copy(host.Part<TemplateLibrary>().Parse("""
            <object><UIParticleOneShot><particleDescriptions>
                <sparks ParticleSystem="@sparks" HideOriginalOnAwake="true" UseOriginalForOneShot="true" ResetTime="true"
                  StopExistingParticles="true" ClearExistingParticles="true"/></particleDescriptions></UIParticleOneShot>
              <object id="sparks"><ParticleSystem rate="60" life="5" duration="9"/></object></object>
            """), null);
        var (shots, sparks) = (root.GetComponent<UIParticleOneShot>()!, root.GetComponentsInChildren<ParticleSystem>()[0]);
        shots.PlayOneShotWhenTrue(false);
        Assert.False(sparks.SceneObject.ActiveSelf);
        foreach (var _ in new[] { 1, 2 })
        {
            shots.PlayOneShot();
            host.Run(0.5);
            Assert.InRange(sparks.ParticleCount, 28, 31);
            Assert.Equal(0.5f, sparks.Time, 0.05f);
        }
        shots.StopOneShot();
        host.Run(0.1);
        Assert.Equal((0, false), (sparks.ParticleCount, sparks.IsEmitting));
    }
}
