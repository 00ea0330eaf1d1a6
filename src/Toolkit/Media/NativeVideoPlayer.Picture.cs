/*
 * Brings the native player's picture into a texture. One routine calls Render at the end of each
 * frame; it posts an event to the native library, then TakeTexture asks the wrapper for size and
 * handle and wraps a new handle. The size and length stored here are what HasMetaData waits for.
 */
using System.Collections;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Media;

public partial class NativeVideoPlayer
{
    private ExternalTexture? m_Texture;
    private int m_TextureHandle;
    private Routine? renderRoutine;

    /// <summary>
    /// Started once and not cleared on closing, so later films use the same routine.
    /// </summary>
    private void StartRenderRoutine() => renderRoutine ??= StartRoutine(FinalRenderCapture());

    private IEnumerator FinalRenderCapture()
    {
        while (true)
        {
            yield return WaitFrameEnd.Shared;
            if (enabled)
                Render();
        }
    }

    private void Render()
    {
        if (m_Video is null)
            return;
        // After a return from the background, one frame sends Resume in place of Render.
        if (m_bResumeCall)
        {
            m_bResumeCall = false;
            IssuePluginEvent(NativePlayerEvent.Resume);
            return;
        }
        IssuePluginEvent(NativePlayerEvent.Render);
        TakeTexture();
        if (m_DurationMs == 0)
            m_DurationMs = m_Video.Call<long>("GetLength") * 1000f;
    }

    /// <summary>The wrapper makes another texture when the film's size changes.</summary>
    private void TakeTexture()
    {
        int width = Ask<int>("GetWidth"), height = Ask<int>("GetHeight");
        if (m_Texture && (width != m_Width || height != m_Height))
            DropTexture();
        var handle = Ask<int>("GetTextureHandle");
        // A picture that is too large keeps its handle stored, so it isn't tried again in each
        // frame.
        if (handle <= 0 || handle == m_TextureHandle || width <= 0 || height <= 0)
            return;
        DropTexture();
        (m_Width, m_Height, m_TextureHandle) = (width, height, handle);
        // Too large for the graphics card: only its sound is left.
        if (System.Math.Max(width, height) > GraphicsFeatures.MaxTextureSize)
            return;
        m_Texture = new ExternalTexture(width, height, handle) { Name = "MediaPlayer" };
        EngineLog.Write("ReCreateTexture");
    }

    private void DropTexture()
    {
        Destroy(m_Texture);
        (m_Texture, m_TextureHandle) = (null, 0);
    }

    /// <summary>Bits 0 to 7 of the number are the kind of device, 8 to 15 the player, 16 to 23 the event.</summary>
    private void IssuePluginEvent(NativePlayerEvent type)
    {
        // Player 3, Render (3) and device 11 give 768 + 196608 + 11 = 197387.
        if (_nativeFunction_RenderEvent != 0 && Graphics.IsAvailable)
            Graphics.CallNative(_nativeFunction_RenderEvent, m_iPlayerIndex << 8 | (int)type << 16 | SystemInfo.GraphicsType);
    }
}
