namespace Velmoor.Engine.Drawing.Gpu;

/// <summary>
/// The same look for machines whose processor draws. There every line costs for every pixel, whichever branch it stands in: so each
/// kind of surface has a program of its own, and all that changes slowly is worked out at the corners.
/// </summary>
internal static class PlainShaders
{
    private const string Varyings = """

        VARYING vec3 shaded; // its colour in the shade
        VARYING vec3 sunlit; // what the sun adds
        VARYING vec3 inSunView;
        #if SURFACE == 0
        VARYING vec3 where;
        flat VARYING vec2 traits; // how far it has faded, and its rim
        #else
        VARYING vec2 spot;
        VARYING float cover;
        flat VARYING ivec2 grains; // of the bare ground, and of what is painted on it
        #endif

        """;

    private const string VertexMain = """

        void main() {
            vec3 place = placed();
            vec3 up = normalize(turnedNormal());
            vec3 base = partPaint.rgb * cornerPaint.rgb;
            base *= base * (0.78 + 0.22 * base);
            float lit = smoothstep(0.46, 0.64, dot(up, -sunDirection) * 0.5 + 0.5) * cloudless(place);
            vec3 share = partTraits.x > 0.4 ? limelight : vec3(1.0);
            shaded = base * (share * mix(bounceColour, skyColour, up.y * 0.5 + 0.5) + lampLight(place, up) + glow());
            sunlit = base * share * sunColour * lit;
        #if SURFACE == 0
            float edge = 1.0 - max(dot(up, normalize(eye - place)), 0.0);
            shaded += edge * edge * edge * 0.16 * partTraits.x * share * (0.3 + 0.7 * skyColour + sunColour * 0.35);
            shaded = mix(shaded, partOverlay.rgb * partOverlay.rgb, partOverlay.a) + partLight.rgb * partLight.rgb * 2.5;
            sunlit *= 1.0 - partOverlay.a;
            where = place;
            traits = vec2(partLight.a, partTraits.x);
        #else
            float written = cornerPaint.a * 255.0 + 0.5;
            grains = ivec2(partTraits.z * 255.0 + 0.5, int(written) / 32);
            cover = mod(floor(written), 32.0) / 31.0;
            spot = place.xz;
        #endif
            vec3 inFullSun = film(shaded + sunlit, place);
            shaded = film(shaded, place);
            sunlit = inFullSun - shaded;
            inSunView = (sunView * vec4(place + up * 0.03, 1.0)).xyz * 0.5 + vec3(0.5, 0.5, 0.4988);
            gl_Position = viewProjection * vec4(place, 1.0);
        }
        """;

    private const string FragmentMain = """
        uniform sampler2D shadowMap;
        uniform sampler2D chance;
        out vec4 picture;

        float patches(vec2 at) { return textureLod(chance, at / 256.0, 0.0).r; }

        void main() {
            float open = step(inSunView.z, textureLod(shadowMap, clamp(inSunView.xy, 0.0, 1.0), 0.0).r);
            vec3 colour = shaded + sunlit * open;
        #if SURFACE == 0
            vec2 dots = fract(floor(gl_FragCoord.xy) * 0.5);
            if (max(traits.x, clearing(where, traits.y)) > fract(dots.x + dots.y * 1.5) + 0.12)
                discard;
        #elif SURFACE == 1
            int kind = cover > 0.5 ? grains.y : grains.x;
            vec2 slabs = spot * (kind == 3 ? vec2(1.7, 1.9) : vec2(0.45, 2.6));
            slabs.x += floor(slabs.y) * 0.37;
            bool isPaved = kind == 3 || kind == 4;
            vec2 within = fract(slabs);
            float tone = patches(isPaved ? floor(slabs) + 0.5 : spot * (kind == 5 ? vec2(0.9, 1.1) : vec2(7.0, 3.5)));
            float gap = isPaved && (within.y < 0.12 || within.x < (kind == 4 ? 0.03 : 0.1)) ? 0.13
                : kind == 5 && abs(tone - 0.5) < 0.02 ? 0.08 : 0.0; // rock and ice crack along the edges of their patches
            colour *= 0.96 + (kind == 1 ? 0.11 : 0.07) * tone - gap;
        #else
            float crests = patches(spot * vec2(1.5, 3.2) + vec2(time * 0.2, time * 0.35));
            float shore = cover + (crests - 0.5) * 0.15;
            float foam = smoothstep(0.62, 0.68, shore) * (1.0 - 0.75 * smoothstep(0.74, 0.84, shore));
            colour = mix(colour * (0.96 + 0.1 * crests), vec3(0.82, 0.9, 0.9), max(foam * 0.6, smoothstep(0.83, 0.87, crests) * 0.3));
        #endif
            picture = vec4(colour, 1.0);
        }
        """;

    public static GpuProgram Compile(SurfaceKind kind) => new(
        Shaders.For(kind, "#define VARYING out\n" + Shaders.PartPlacing + Shaders.Daylight + Varyings + VertexMain),
        Shaders.For(kind, "#define VARYING in\nuniform vec3 eye;" + Shaders.Clearing + Varyings + FragmentMain));
}
