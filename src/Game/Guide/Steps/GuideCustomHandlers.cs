/*
 * Carries out the game's own guide nodes on CutsceneModule and decides when the step that waits
 * for a cutscene is done. Nodes are told apart by their type number, and the result says whether
 * the type was known here. Settings are read from the ports by place, and numbers go back through
 * GuideWrapper.SetPortInt. The state kept between calls is the cutscene last started, together
 * with its node.
 */
using System;
using Brimhold.Game.Cutscene;
using Quarn.Runtime;

namespace Framework.Guide;

/// <summary>Does what the game's own execute nodes ask for.</summary>
public static class GuideCustomExcudeHandler
{
    /// <summary>Each node is executed twice: as it is reached, and as it is left.</summary>
    private static (ExcudeNode? Node, int Cutscene) played;

    /// <summary>
    /// Runs once, before the class is first used, so the handler is added a single time. A new
    /// session thus starts without a remembered node.
    /// </summary>
    static GuideCustomExcudeHandler() => GameSession.Ended += static () => played = default;

    /// <returns>Whether it was one of them.</returns>
    public static bool OnGuideExecuteNode(ExcudeNode node)
    {
        switch ((GuideCustomExcudeType)node.type)
        {
            case GuideCustomExcudeType.PlayCutscenePlay:
                Play(node);
                return true;
            case GuideCustomExcudeType.StopCutscenePlay:
                ForCutscene(node, CutsceneModule.StopCutsceneByName, CutsceneModule.StopCutscene);
                return true;
            case GuideCustomExcudeType.PauseCutscenePlay:
                ForCutscene(node, CutsceneModule.PauseCutsceneByName, CutsceneModule.PauseCutscene);
                return true;
            case GuideCustomExcudeType.ResumeCutscenePlay:
                ForCutscene(node, CutsceneModule.ResumeCutsceneByName, CutsceneModule.ResumeCutscene);
                return true;
            case GuideCustomExcudeType.StopAllCutscene:
                CutsceneModule.StopAllCutscenes();
                return true;
            case GuideCustomExcudeType.GetSceneGameState:
                GuideWrapper.SetPortInt(0, GuideSystemModule.GetGameSceneId());
                GuideWrapper.SetPortInt(1, GuideSystemModule.GetGameMapId());
                return true;
            case GuideCustomExcudeType.MoveCameraTo:
                return true;
            default:
                return false;
        }
    }

    private static void Play(ExcudeNode node)
    {
        if (node.Str(0) is not { Length: > 0 } name)
            return;
        // A second execution that finds the node's cutscene still playing only writes its number
        // again. If the cutscene has ended, or another play node came in between, a new one is
        // created.
        if (played.Node != node || !CutsceneModule.HasCutscenePlaying(played.Cutscene))
        {
            played = (node, CutsceneModule.CreateCutscene(name, false));
            // A number of 0 or less is not played, yet still goes to the port below.
            if (played.Cutscene > 0)
                CutsceneModule.PlayCutscene(played.Cutscene);
        }
        GuideWrapper.SetPortInt(1, played.Cutscene);
    }

    private static void ForCutscene(ExcudeNode node, Action<string> byName, Action<int> byId)
    {
        // Name and number are not alternatives: with a name and the number 3, byName runs first,
        // then byId(3). Numbers below 1 are skipped.
        if (node.Str(0) is { Length: > 0 } name)
            byName(name);
        if (node.Int(1) >= 1)
            byId(node.Int(1));
    }
}

/// <summary>Decides when the game's own steps are done.</summary>
public static class GuideCustomStepHandler
{
    /// <returns>false: there is nothing to set up.</returns>
    public static bool OnGuideExecuteNode(StepNode step) => false;

    /// <returns>false: the scripts are told.</returns>
    public static bool OnGuideNodeAutoNext(StepNode step) => false;

    /// <param name="bResult">Whether the step is done.</param>
    /// <returns>Whether it is one of them.</returns>
    public static bool OnGuideCheckSign(StepNode step, CallbackParam param, out bool bResult)
    {
        bResult = false;
        if (step.type != (int)GuideCustomStepDef.WaitCutscenePlayEnd)
            return false;
        // The name goes first, and the number counts only if the name is empty. With neither,
        // bResult stays false and this check doesn't complete the step.
        if (step.Str(0) is { Length: > 0 } name)
            bResult = !CutsceneModule.HasCutscenePlaying(name);
        else if (step.Int(1) != 0)
            bResult = !CutsceneModule.HasCutscenePlaying(step.Int(1));
        return true;
    }
}
