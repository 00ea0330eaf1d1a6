/*
 * Script calls are passed on here to the crowd renderer, the floating motion and the instance
 * culling. Whatever concerns crowds goes through GetGPUSkinningManager and does nothing while that
 * gives null. The floating and culling calls go straight to their own classes and keep no state
 * here.
 */
using System;
using Brimhold.Engine;
using Brimhold.Game.Troops;
using Brimhold.Toolkit.Effects;
using Brimhold.Toolkit.Resources;
using Game.GPUSkinning;
using Quarn.Modular.Ioc;

namespace Brimhold.Game.ScriptApi;

// Crowds, and what belongs to single things of the world.
public static partial class LuaHelper
{
    /// <summary>
    /// Asked of the repository at each call and not kept, so callers see the manager registered at
    /// that moment and must allow for null.
    /// </summary>
    public static GPUSkinningManager? GetGPUSkinningManager() => IoCRepository.Instance.Get<GPUSkinningManager>();

    /// <param name="callback">Gets the number of each entity whose count-down is over.</param>
    public static void BindGPUSkinMgrTimeEnd(Action<int> callback) => GetGPUSkinningManager()?.SetLuaEntityTimeEnd(callback);

    /// <summary>
    /// Passing null takes the bound callback away.
    /// </summary>
    public static void UnBindGPUSkinMgrTimeEnd() => GetGPUSkinningManager()?.SetLuaEntityTimeEnd(null);

    /// <summary>Gives all still things of that model another texture.</summary>
    public static void UpdateGPUSkinningTexture(string modelName, string propertyName, string textureName)
    {
        // The model's name is turned into its number first. If nothing is drawn under that number,
        // the method ends before any texture is loaded.
        if (GetGPUSkinningManager()?.GetEntityRender(GPUSkinningManager.GetNameId(modelName)) is not { } render)
            return;
        // The render found above is held by the callback and gets the texture from there. An asset
        // that is no Texture2D arrives as null.
        ResPreLoader.goLoader.LoadAsset(textureName, asset => render.UpdateMaterialTexture(propertyName, asset as Texture2D), ResourceLoadMethod.Sync);
    }

    /// <summary>Plays an effect where somebody in a crowd stands.</summary>
    /// <param name="effectTime">Seconds.</param>
    /// <param name="callback">Gets null when no effect comes.</param>
    public static void PlayTroopEntityEffect(int soldierId, string effectName, float effectTime, Action<GameObject?>? callback = null, Action? completeFunc = null)
    {
        // For a number that is unknown, or a soldier that isn't active, neither callback nor
        // completeFunc is called, so a script must not wait for them in that case.
        if (GetGPUSkinningManager()?.GetEntity(soldierId) is { Activate: true } soldier)
            TroopEntityBase.PlayEffectAt(soldier, effectName, true, effectTime, callback, completeFunc);
    }

    /// <inheritdoc cref="FloatingManager.AddTransform"/>
    public static int AddFloatingByTransform(Transform transform, float timeOffsets, float baseYPositions, float amplitude, float frequency) =>
        FloatingManager.Instance.AddTransform(transform, timeOffsets, baseYPositions, amplitude, frequency);

    /// <inheritdoc cref="FloatingManager.AddTransform"/>
    public static int AddFloatingByGameObject(GameObject gameObject, float timeOffsets, float baseYPositions, float amplitude, float frequency) =>
        AddFloatingByTransform(gameObject.Transform, timeOffsets, baseYPositions, amplitude, frequency);

    /// <summary>
    /// Takes the number that AddFloatingByTransform or AddFloatingByGameObject returned, so the
    /// script has to keep it; EnableFloating and DisableFloating go by the same number.
    /// </summary>
    public static void RemoveFloating(int index) => FloatingManager.Instance.RemoveTransform(index);

    public static void EnableFloating(int index) => FloatingManager.Instance.SetTransformEnable(index);

    public static void DisableFloating(int index) => FloatingManager.Instance.SetTransformDisable(index);

    /// <inheritdoc cref="InstnaceCullingJob.AddInstance"/>
    public static void AddToInstanceCulling(GameObject? obj) => InstnaceCullingJob.AddInstance(obj);

    /// <summary>
    /// Goes by the object itself, not by a number as the floating calls do, so the script passes
    /// the one it gave to AddToInstanceCulling.
    /// </summary>
    public static void RemoveFromInstanceCulling(GameObject? obj) => InstnaceCullingJob.RemoveInstance(obj);
}
