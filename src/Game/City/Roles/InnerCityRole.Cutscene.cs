/*
 * Lets a cutscene steer and question a role through typed parameters. SetParameter turns each type
 * into a call of the role's ordinary methods, and GetParameter answers from the place and
 * direction the role keeps, so both work before the model has come. The hold flag is shared with
 * SetPosition, which leaves the height alone while it is set.
 */
using Brimhold.Engine;
using Brimhold.Game.Cutscene;
using Brimhold.Toolkit.Render;

namespace Brimhold.Game.City;

// What a cutscene does with him. Only while he acts in one does he follow it.
public abstract partial class InnerCityRole
{
    private bool m_bHold;

    public bool ActByCutscene { get; set; }

    /// <summary>Held, he keeps the height that he is given.</summary>
    public bool IsHold() => m_bHold;

    public virtual GameObject? GetUniyObject() => _roleContainer;

    /// <summary>
    /// The same container's transform as Figure, but available as soon as the container has come,
    /// before the model.
    /// </summary>
    public virtual Transform? GetUniyTransform() => _roleContainer ? _roleContainer.Transform : null;

    /// <summary>Where he is seen; null before, and for those who have no object of their own.</summary>
    internal Transform? Figure => _entity ? _entity.Transform : null;

    public virtual Animator? GetAnimator() => _entity ? _entity.GetAnimator() : null;

    public virtual Camera? GetCamera() => null;

    /// <returns>false when he has no place of that name</returns>
    public virtual bool GetBindSlotMatrix(string bindSlot, out Matrix4x4 matrix)
    {
        matrix = Matrix4x4.Identity;
        return false;
    }

    public virtual bool SetParameter(EParamType type, CutsceneParam paramData)
    {
        // Reports true although nothing is changed.
        if (!ActByCutscene)
            return true;
        switch (type)
        {
            case EParamType.ePosition:
                SetPosition(paramData.ToVector3(), true);
                return true;
            case EParamType.eEulerAngle:
                SetDir(paramData.ToVector3(), true);
                return true;
            case EParamType.eQuraternion:
                SetRotation(paramData.ToQuaternion(), true);
                return true;
            case EParamType.eHold:
                // Must come before a position whose height is to stay. On ground at 3, a role that
                // checks height and is sent to 10 ends at 3 unless held.
                m_bHold = paramData.GetBool();
                OnSetHold(m_bHold);
                return true;
            case EParamType.ePlayAction:
                // A role with an animator declines with false; only one without it goes on to
                // DoAction, which does nothing unless overridden.
                if (GetAnimator())
                    return false;
                DoAction(paramData.ToString() ?? "", "", 0, -1, -1);
                SetActionTime(paramData.ToFloat(1));
                return true;
            case EParamType.eStopAction:
                // This also ends a walk and aborts the search for a way, without calling the
                // move-end callback.
                Stop();
                return true;
            case EParamType.eActionSpeed:
                if (GetAnimator())
                    return false;
                SetActionSpeed(paramData.ToFloat(0));
                return true;
            case EParamType.eTerrainHeightCheck:
                var place = GetPosition();
                // Where no ground is found he keeps his height. Otherwise the new place is shown
                // with the entity's next step.
                if (!m_bHold && _isCheckHeight && SceneTerrainUtil.GetTerrainHeight(place, out var height, TerrainDepth))
                    SetPosition(place with { y = height }, false);
                return true;
            default:
                return false;
        }
    }

    public virtual bool GetParameter(EParamType type, ref CutsceneParam paramData)
    {
        switch (type)
        {
            case EParamType.ePosition:
                paramData.SetVector3(GetPosition());
                return true;
            case EParamType.eEulerAngle:
                paramData.SetVector3(GetRotation().EulerAngles);
                return true;
            case EParamType.eQuraternion:
                // Rebuilt from the kept direction, so a roll that was set is lost.
                paramData.SetQuaternion(GetRotation());
                return true;
            case EParamType.eHold:
                paramData.SetBool(m_bHold);
                return true;
            // The parameter brings the slot's name and takes the matrix back; without such a slot
            // it stays unchanged and the answer is false.
            case EParamType.eBindSlotMatrix when GetBindSlotMatrix(paramData.ToString() ?? "", out var matrix):
                paramData.SetMatrix(matrix);
                return true;
            default:
                return false;
        }
    }
}
