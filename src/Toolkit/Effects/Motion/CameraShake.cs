using System;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Effects;

/// <summary>
/// Shakes a camera, or anything else, along its own axes, less and less. The pushes add up: whoever wants it back where it was puts it there
/// from <see cref="m_vInitPosition"/>.
/// </summary>
public class CameraShake : Behaviour
{
    /// <summary>Seconds that are left. Set by its author, it shakes from the first frame.</summary>
    public float m_fCameraShakeDelta;

    /// <summary>How far it goes to the right, up and forward.</summary>
    public Vector3 m_vShakeIntense;

    /// <summary>Radians in a second along the same ways.</summary>
    public Vector3 m_vShakeHertz;

    /// <summary>Where it stood when the shake began.</summary>
    public Vector3 m_vInitPosition;

    /// <summary>What shakes; the object itself unless set.</summary>
    public Transform? m_CamerTrans;

    private float m_fCameraShakeDuration;
    private Vector3 m_vShakeOffset;

    public void Shake(float fDuration, Vector3 vIntense, Vector3 vHertz)
    {
        var shaken = GetTransform();
        enabled = true;
        m_vInitPosition = shaken.Position;
        m_fCameraShakeDuration = m_fCameraShakeDelta = fDuration;
        (m_vShakeIntense, m_vShakeHertz) = (vIntense, vHertz);
    }

    public void Stop()
    {
        m_fCameraShakeDuration = m_fCameraShakeDelta = 0;
        m_vShakeIntense = m_vShakeHertz = m_vShakeOffset = default;
        enabled = false;
    }

    public bool IsShaking() => m_fCameraShakeDelta > 0;

    /// <summary>The last push.</summary>
    public Vector3 GetShakeOffset() => m_vShakeOffset;

    public Transform GetTransform()
    {
        if (!m_CamerTrans)
            m_CamerTrans = Transform;
        return m_CamerTrans;
    }

    public void UpdateCurrentPosition(Vector3 vPosition) => m_vInitPosition = vPosition;

    public void ForceUpdate(float fFrameTime)
    {
        if (!m_CamerTrans)
            return;
        if (m_fCameraShakeDelta <= 0)
        {
            Stop();
            return;
        }
        // Whoever sets only the time that is left begins a shake of that length.
        m_fCameraShakeDuration = Math.Max(m_fCameraShakeDuration, m_fCameraShakeDelta);
        var left = m_fCameraShakeDelta = Math.Max(m_fCameraShakeDelta - fFrameTime, 0);
        m_vShakeOffset = left / m_fCameraShakeDuration * (
            m_CamerTrans.Right * (m_vShakeIntense.x * MathF.Sin(left * m_vShakeHertz.x)) +
            m_CamerTrans.Up * (m_vShakeIntense.y * MathF.Sin(left * m_vShakeHertz.y)) -
            m_CamerTrans.Forward * (m_vShakeIntense.z * MathF.Sin(left * m_vShakeHertz.z)));
        m_CamerTrans.Position += m_vShakeOffset;
    }

    protected override void Start()
    {
        if (m_fCameraShakeDelta > 0)
            Shake(m_fCameraShakeDelta, m_vShakeIntense, m_vShakeHertz);
    }

    protected override void LateUpdate() => ForceUpdate(Time.DeltaTime);
}
