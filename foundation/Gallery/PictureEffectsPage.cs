/*
 * Registers two gallery pages under Widgets, each with its own template path.
 */
using Nightlore.Engine;

namespace Brindle;

[Gallery("Picture effects", "Widgets")]
public sealed class PictureEffectsPage() : TemplatePage("Gallery/PictureEffects");

[Gallery("Particles", "Widgets")]
public sealed class ParticlesPage() : TemplatePage("Gallery/Particles");
