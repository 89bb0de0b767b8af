using Nightlore.Engine;

namespace Nightlore;

/// <summary>The picture that is shown until the loading screen is ready.</summary>
public sealed class SplashScreenController : Component;
