using Brimhold.Engine;

namespace Brimhold.Game.Cutscene;

/// <summary>
/// Whatever a cutscene can take over. What an object doesn't answer itself is done to its transform.
/// </summary>
public interface ICutsceneObject
{
    /// <summary>The scene object behind it, if there is one.</summary>
    GameObject? GetUniyObject();

    Transform? GetUniyTransform();

    Animator? GetAnimator();

    Camera? GetCamera();

    /// <returns>Whether the object did it itself.</returns>
    bool SetParameter(EParamType type, CutsceneParam paramData);

    /// <inheritdoc cref="SetParameter"/>
    bool GetParameter(EParamType type, ref CutsceneParam paramData);

    void Destroy();
}
