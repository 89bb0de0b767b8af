/*
 * Connects the mixer to the system's playback device through an SDL audio stream. Open creates the
 * stream with a native callback, and SDL then calls the static Fill whenever it wants data. That
 * finds the object again through its handle, lets the mixer fill a float stereo block and puts the
 * block into the stream. The stream opens paused, so nothing is asked for until SetPaused(false).
 */
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Nightlore.Engine;

/// <summary>The system's default loudspeaker. It asks the mixer for samples on a thread of its own.</summary>
internal sealed unsafe class SoundDevice : IDisposable
{
    private readonly Mixer mixer;
    /// <summary>
    /// Carries this object through native code as a plain pointer and keeps it from being collected
    /// while the stream may call back.
    /// </summary>
    private readonly GCHandle self;
    private float[] block = new float[4096];
    private SDL_AudioStream* stream;

    private SoundDevice(Mixer mixer)
    {
        this.mixer = mixer;
        self = GCHandle.Alloc(this);
    }

    public static SoundDevice? Open(Mixer mixer, out string problem)
    {
        problem = "";
        if (OperatingSystem.IsLinux())
            SilenceAlsa();
        // On Linux, the handler must already be set here, since ALSA may print as soon as SDL
        // looks for devices.
        if (!SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO))
        {
            problem = SDL_GetError() ?? "";
            return null;
        }

        var device = new SoundDevice(mixer);
        var spec = new SDL_AudioSpec { format = SDL_AUDIO_F32, channels = 2, freq = Mixer.SampleRate };
        // As the stream starts paused, its field is set before the first Fill uses it.
        device.stream = SDL_OpenAudioDeviceStream(SDL_AUDIO_DEVICE_DEFAULT_PLAYBACK, &spec, &Fill, GCHandle.ToIntPtr(device.self));
        if (device.stream is not null)
            return device;

        // The library stays on: it tells when a loudspeaker comes.
        problem = SDL_GetError() ?? "";
        device.self.Free();
        return null;
    }

    public void SetPaused(bool paused)
    {
        if (paused)
            SDL_PauseAudioStreamDevice(stream);
        else
            SDL_ResumeAudioStreamDevice(stream);
    }

    /// <summary>Stops ALSA from filling the terminal with messages if there is no sound card. The game logs that in one line.</summary>
    private static void SilenceAlsa()
    {
        if (NativeLibrary.TryLoad("libasound.so.2", out var alsa) && NativeLibrary.TryGetExport(alsa, "snd_lib_error_set_handler", out var set))
            ((delegate* unmanaged[Cdecl]<delegate* unmanaged[Cdecl]<byte*, int, byte*, int, byte*, void>, int>)set)(&Ignore);
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static void Ignore(byte* file, int line, byte* function, int error, byte* format)
    {
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static void Fill(IntPtr self, SDL_AudioStream* stream, int missing, int total)
    {
        try
        {
            // SDL counts in bytes, and a stereo frame has 8. Adding one covers a remainder: 4100
            // bytes give 512 + 1 = 513 frames.
            if (missing > 0 && GCHandle.FromIntPtr(self).Target is SoundDevice device)
                device.Fill(missing / (2 * sizeof(float)) + 1);
        }
        catch (Exception e)
        {
            // The caller is native code, which can't handle exceptions.
            Log.Exception(e, "Mixing sound");
        }
    }

    private void Fill(int samples)
    {
        // The array only grows; old contents don't matter, because the mixer clears the block
        // first.
        if (block.Length < samples * 2)
            block = new float[samples * 2];
        var stereo = block.AsSpan(0, samples * 2);
        mixer.Mix(stereo);
        fixed (float* data = stereo)
            SDL_PutAudioStreamData(stream, (IntPtr)data, stereo.Length * sizeof(float));
    }

    public void Dispose()
    {
        // The stream goes before the handle, because a callback still running needs the handle to
        // find this object.
        if (stream is not null)
            SDL_DestroyAudioStream(stream);
        stream = null;
        self.Free();
        SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO);
    }
}
