using System;
using Brimhold.Engine;

namespace Brimhold.Game.Cutscene;

/// <summary>Shows a line of a dialogue while it lasts, for trying timelines out.</summary>
[Serializable]
public class TestPlayableAsset : CustomClip
{
    /// <summary>The text that shows it, by the name that the director knows it by.</summary>
    public string dialog = "";
    public string dialogStr = "";
    /// <summary>Another director, known in the same way. It gets a notice when this one begins.</summary>
    public string director = "";
    /// <summary>Winds the other director back.</summary>
    public bool backward;

    public override TimelineBehaviour CreateBehaviour() => new Line(this);

    private sealed class Line(TestPlayableAsset clip) : TimelineBehaviour
    {
        private TextGraphic? _dialog;
        private Director? other;

        protected override void OnGraphStart(TimelineContext context)
        {
            _dialog = context.Resolve<TextGraphic>(clip.dialog);
            other = context.Resolve<Director>(clip.director);
            other?.Push(new TimelineNotice());
        }

        protected override void OnPlay(TimelineContext context)
        {
            if (!_dialog)
                return;
            _dialog.GameObject.SetActive(true);
            _dialog.text = clip.dialogStr;
        }

        protected override void OnPause(TimelineContext context)
        {
            if (_dialog)
                _dialog.GameObject.SetActive(false);
        }

        protected override void OnFrame(TimelineContext context)
        {
            if (!clip.backward || !other)
                return;
            other.Time -= Time.DeltaTime;
            other.Evaluate();
        }
    }
}
