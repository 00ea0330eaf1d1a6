/*
 * Plays an animation as an index into a table of frames: InitGif fetches the table and rewinds,
 * Update moves the index on as time passes, and after it has returned true GetSpriteID gives
 * another frame's picture.
 */
using Brimhold.Engine;

namespace Brimhold.Toolkit.Hud;

/// <summary>Steps through the frames of a small animation.</summary>
public class HUDGif
{
    private UISpriteGifFrame[]? m_FrameInfo;
    private float m_fPassTime;
    private int m_nCurFrame;

    public void InitGif(int nGifID)
    {
        m_FrameInfo = UISpriteGifManager.Instance.GetSpriteGif(nGifID)?.m_FrameInfo;
        m_fPassTime = 0;
        m_nCurFrame = 0;
    }

    /// <returns>whether another frame is shown now</returns>
    public bool Update(float deltaTime)
    {
        if (m_FrameInfo is not { Length: > 1 } frames)
            return false;
        m_fPassTime += Time.DeltaTime;
        if (m_fPassTime <= frames[m_nCurFrame].m_fNextGapTime)
            return false;
        // The last frame leads back to the first: with 3 frames, (2 + 1) % 3 = 0.
        m_nCurFrame = (m_nCurFrame + 1) % frames.Length;
        m_fPassTime -= frames[m_nCurFrame].m_fNextGapTime;
        return true;
    }

    /// <summary>
    /// Gives 0 while there are no frames.
    /// </summary>
    public int GetSpriteID() =>
        m_FrameInfo is { } frames && (uint)m_nCurFrame < (uint)frames.Length ? frames[m_nCurFrame].m_nSpriteID : 0;
}
