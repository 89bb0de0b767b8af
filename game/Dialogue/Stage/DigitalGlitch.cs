using System.Numerics;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Shows the actor above it through noise: rows slip aside, colours part or turn over. Without a free stage the actor stays as it is.</summary>
public sealed class DigitalGlitch : Component
{
    private const string Effect = "ActorDigitalGlitch";
    private const int NoiseWidth = 128;
    private const int NoiseHeight = 64;
    private const float ShortestInterval = 1 / 60f;

    /// <summary>How rarely the next piece does something else.</summary>
    private const float SamePiece = 0.89f;

    [Authored] private float intensity = 0.3f;
    [Authored] private float negativeColorIntensity = 0.2f;
    [Authored] private Vector2 noiseTiling = new(1, 4);
    [Authored] private Vector2 noiseDisplacementScalors = new(0.2f, 0);
    [Authored] private Vector3 chromaticAbberation = new(-0.02f, 0.02f, 0.02f);
    private readonly byte[] pixels = new byte[NoiseWidth * NoiseHeight * 4];
    private float updateInterval = ShortestInterval;
    private float untilUpdate;
    private (float, float) rolledFor;
    private DialogueDummySpriteController? dummy;
    private Material? material;
    private Texture? noise;

    /// <summary>0 to 1, as is the next one.</summary>
    public float Intensity { get => intensity; set => intensity = Math.Clamp(value, 0, 1); }
    public float NegativeColorIntensity { get => negativeColorIntensity; set => negativeColorIntensity = Math.Clamp(value, 0, 1); }

    /// <summary>Seconds between two throws of the dice for another noise; a sixtieth at least.</summary>
    public float UpdateInterval { get => updateInterval; set => updateInterval = Math.Max(value, ShortestInterval); }

    protected override void OnEnabled()
    {
        dummy = GetComponentInParent<DialogueActor>()?.GetOrCreateDummySpriteComponent();
        if (dummy is null)
            return;
        material = Host.Part<EffectLibrary>().Make(Effect);
        RollNoise();
        noise = Texture.FromPixels(NoiseWidth, NoiseHeight, pixels, repeats: true, isSmooth: false);
        UpdateMaterial();
        dummy.PushOverrideMaterial(material);
    }

    protected override void OnDisabled()
    {
        if (dummy != null && material is not null)
            dummy!.PopOverrideMaterial(material);
        noise?.Dispose();
        (dummy, material, noise) = (null, null, null);
    }

    protected override void OnUpdate()
    {
        if (noise is null)
            return;
        if (untilUpdate <= 0)
        {
            if (rolledFor != (intensity, negativeColorIntensity) || Host.Random.NextSingle() > 0.9f - 0.4f * intensity)
            {
                RollNoise();
                noise.SetPixels(pixels);
            }
            untilUpdate = updateInterval;
        }
        untilUpdate -= Host.Time.Delta;
        UpdateMaterial();
    }

    private void UpdateMaterial()
    {
        var properties = material!.Properties;
        if (dummy!.RenderTexture is { } picture)
            properties.SetTexture("_MainTex", picture);
        properties.SetTexture("_NoiseTex", noise!);
        properties.SetVector("_Intensity", new Vector2(intensity, negativeColorIntensity));
        properties.SetVector("_NoiseTiling", new Vector4(noiseTiling, noiseDisplacementScalors.X, noiseDisplacementScalors.Y));
        var sway = (float)Math.Sin(40 * Host.Time.Seconds) * 0.01f;
        properties.SetVector("_ChromaticAbberation", new Vector4(chromaticAbberation + new Vector3(sway, sway, -sway), 0));
    }

    /// <summary>Runs of pieces that do the same, from row to row. Each is decided here once: the effect would have to do so for every point.</summary>
    private void RollNoise()
    {
        var random = Host.Random;
        var piece = RollPiece(random);
        for (var i = 0; i < pixels.Length; i += 4)
        {
            if (random.NextSingle() > SamePiece)
                piece = RollPiece(random);
            BitConverter.TryWriteBytes(pixels.AsSpan(i), piece);
        }
        rolledFor = (intensity, negativeColorIntensity);
    }

    /// <returns>How far it slips, 128 being not at all; how far its colours part; whether they turn over.</returns>
    private int RollPiece(Random random)
    {
        var isHit = random.NextSingle() < intensity * 0.5f;
        var slip = isHit ? random.Next(256) : 128;
        var parting = isHit ? 191 : 38;
        var turnsOver = isHit && random.NextSingle() < negativeColorIntensity ? 255 : 0;
        return slip | parting << 8 | turnsOver << 16 | 255 << 24;
    }
}
