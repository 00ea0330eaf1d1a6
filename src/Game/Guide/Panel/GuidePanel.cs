namespace Framework.Guide;

/// <summary>Shows what the guide wants: a darkened screen with a hole, a finger and a tip.</summary>
public partial class GuidePanel
{
    /// <summary>A step or an execute node is being shown.</summary>
    public bool m_bDoing;

    public void Show()
    {
    }

    public void Hide()
    {
    }

    public void ResetData()
    {
    }

    public void ClearWidget()
    {
    }

    public void Update(float fFrame)
    {
    }
}
