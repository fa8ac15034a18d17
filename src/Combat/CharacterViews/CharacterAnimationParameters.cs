using Velmoor.Engine.Animation;

namespace QV.CharacterViews;

/// <summary>The animator parameters that make a character act faster or slower.</summary>
public static class CharacterAnimationParameters
{
    public static readonly int AnimSpeed = AnimatorParameter.HashOf("AnimSpeed");
    public static readonly int CastSpeed = AnimatorParameter.HashOf("AnimCastSpeed");
    public static readonly int MovementSpeed = AnimatorParameter.HashOf("AnimMovementSpeed");
    public static readonly int AttackSpeed = AnimatorParameter.HashOf("AttackAnimSpeed");
}
