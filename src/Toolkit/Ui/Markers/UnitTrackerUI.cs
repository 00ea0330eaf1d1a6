using Brimhold.Engine;
using Brimhold.Toolkit.Render;

namespace Brimhold.Toolkit.Ui
{
    /// <summary>
    /// Keeps an icon beside a unit of the scene, with a line between them. The icon stands on the side that is turned away from the unit's
    /// target, so that it doesn't lie on the way there.
    /// </summary>
    public class UnitTrackerUI : Behaviour
    {
        private const int Settled = 0, Entering = 1, ChangingTarget = 2;
        private const float Near = 0.01f, Shortest = 0.00001f, FadeTime = 0.5f;

        public Transform? unitTransform;
        public Transform? targetTransform;
        public RectTransform? unitHeadIcon;

        /// <summary>Its pivot lies at the end where the icon is.</summary>
        public Image? lineImage;

        /// <summary>Positions are those in this rectangle. Its group fades the marker.</summary>
        public RectTransform? canvasRectTransform;

        public Camera? sceneCamera;
        public Camera? uiCamera;

        private CanvasGroup? _canvasGroup;
        private float lineDist = 210;
        private float angle;
        private int _state;
        private Tween? fade;

        public void SetTrackerModel(Transform? model, Transform? target)
        {
            (unitTransform, targetTransform) = (model, target);
            if (unitTransform)
                ResetMarker();
            _state = Entering;
            SetCanvasGroupAlpha(1, false);
        }

        public void ChangeTarget(Transform? target)
        {
            targetTransform = target;
            _state = ChangingTarget;
        }

        /// <summary>The marker stays where it is.</summary>
        public void Clear() => (unitTransform, targetTransform) = (null, null);

        /// <param name="state">0 follows, 1 and 2 glide there, any other stands still.</param>
        public void ChangeState(int state) => _state = state;

        /// <param name="rotation">Degrees by which the icon's side is turned.</param>
        public void SetRotation(float rotation) => angle = rotation;

        public void SetLineLength(float length) => lineDist = length;

        public void SetLineColor(Color color) => lineImage?.Color = color;

        public void SetCanvasGroupAlpha(float alpha, bool isImmediate)
        {
            // One that still runs would bring a marker back that is hidden meanwhile.
            fade?.Kill();
            if (!_canvasGroup)
                _canvasGroup = canvasRectTransform?.GetComponent<CanvasGroup>();
            if (!_canvasGroup)
                return;
            if (isImmediate)
                _canvasGroup.Alpha = alpha;
            else
                fade = Tweens.Fade(_canvasGroup, alpha, FadeTime);
        }

        protected override void Awake()
        {
            sceneCamera = CameraMgr.Instance.GetCameraByType(E_Camera_Def.SceneCamera);
            uiCamera = CameraMgr.Instance.GetCameraByType(E_Camera_Def.UICamera);
            _canvasGroup = canvasRectTransform?.GetComponent<CanvasGroup>();
        }

        protected override void LateUpdate()
        {
            if (!unitTransform || !sceneCamera || !uiCamera || !unitHeadIcon || !lineImage || !canvasRectTransform)
                return;
            var unit = unitTransform.Position;
            var from = PlaceOf(unit);
            if (!targetTransform)
            {
                Place(from, 0);
                return;
            }
            var aim = targetTransform.Position;
            if (angle != 0)
                aim += Quaternion.Euler(0, angle, 0) * (aim - unit);
            Step(from, PlaceOf(aim));
        }

        private void Step(Vector2 unit, Vector2 target)
        {
            var away = unit - target;
            away = away.Length > Shortest ? away / away.Length : Vector2.Zero;
            var goal = unit + away * lineDist;
            var line = lineImage!.RectTransform;
            switch (_state)
            {
                case Settled:
                    Place(goal, lineDist);
                    line.Right = away;
                    break;
                case Entering or ChangingTarget when (goal - unitHeadIcon!.AnchoredPosition).Length <= Near:
                    _state = Settled;
                    break;
                case Entering or ChangingTarget:
                    Place((unitHeadIcon.AnchoredPosition + goal) / 2, (line.SizeDelta.x + lineDist) / 2);
                    line.Right = _state == Entering ? away : (line.Right + away) / 2;
                    break;
            }
        }

        private void ResetMarker()
        {
            Place(Vector2.Zero, 0);
            SetCanvasGroupAlpha(0, true);
        }

        private void Place(Vector2 icon, float length)
        {
            if (!unitHeadIcon || !lineImage)
                return;
            unitHeadIcon.AnchoredPosition = icon;
            var line = lineImage.RectTransform;
            line.SizeDelta = new Vector2(length, line.SizeDelta.y);
            line.AnchoredPosition = icon;
        }

        private Vector2 PlaceOf(Vector3 world)
        {
            RectTools.ScreenToLocal(canvasRectTransform!, RectTools.WorldToScreen(sceneCamera, world), uiCamera, out var place);
            return place;
        }
    }
}

namespace OpenScripts.GameApp.UIComponent.Troop
{
    /// <inheritdoc/>
    public class OpenUnitTrackerUI : Brimhold.Toolkit.Ui.UnitTrackerUI;
}
